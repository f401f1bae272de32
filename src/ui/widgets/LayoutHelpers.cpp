#include "ui/widgets/LayoutHelpers.h"

#include "engine/ui/Rectangle.h"
#include "flow/GameModeManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void LayoutCopyBiggestHeight::Describe(TypeOf<LayoutCopyBiggestHeight>& type)
{
    type.Field("offset", &LayoutCopyBiggestHeight::offset);
    type.Field("rectSources", &LayoutCopyBiggestHeight::rectSources);
    type.Method("Resize", &LayoutCopyBiggestHeight::Resize);
}

void LayoutCopyBiggestHeight::OnCreated()
{
    if (rectSources.empty())
        TheLog().Error("There are no sources to copy height");
}

void LayoutCopyBiggestHeight::Resize()
{
    float biggest = 0;
    for (const Ref<Rectangle>& source : rectSources)
        if (source)
            biggest = std::max(biggest, source->Height());
    Find<Rectangle>()->SetHeight(biggest + offset);
}

Routine LayoutCopyBiggestHeight::resizeAtEndOfFrame()
{
    co_await EndOfFrame();
    Resize();
}

void DivideScaleByParent::Describe(TypeOf<DivideScaleByParent>& type)
{
    using T = DivideScaleByParent;
    type.Field("ParentTransform", &T::ParentTransform);
    type.Field("MatchX", &T::MatchX);
    type.Field("MatchY", &T::MatchY);
    type.Field("MatchZ", &T::MatchZ);
}

void DivideScaleByParent::OnFrame()
{
    if (!ParentTransform)
        return;
    for (auto [matches, axis] : {std::pair{MatchX, &Vector3::X}, {MatchY, &Vector3::Y}, {MatchZ, &Vector3::Z}})
        if (const float parent = ParentTransform->LocalScale().*axis;
            matches && parent != 0 && parent != _lastParentScale.*axis)
        {
            Vector3 scale = Self().LocalScale();
            scale.*axis = 1 / parent;
            Self().SetLocalScale(scale);
            _lastParentScale.*axis = parent;
        }
}

void DisableForScaleRatios::Describe(TypeOf<DisableForScaleRatios>& type)
{
    type.Field("RatioToDisable", &DisableForScaleRatios::RatioToDisable);
    type.Field("ObjectsToDisable", &DisableForScaleRatios::ObjectsToDisable);
}

void DisableForScaleRatios::OnStarted()
{
    refreshVisibility();
    if (!GameModeManager::IsInLevelEditor())
        EndFrameSteps();
}

void DisableForScaleRatios::OnFrame()
{
    if (Time().Now > _timeLastChecked + 1)
        refreshVisibility();
}

void DisableForScaleRatios::refreshVisibility()
{
    _timeLastChecked = Time().Now;
    auto isOut = [this](float a, float b) { return a == 0 || b == 0 || std::max(a / b, b / a) > RatioToDisable; };
    const Vector3& scale = Self().LocalScale();
    SetShown(ObjectsToDisable, !isOut(scale.X, scale.Y) && !isOut(scale.X, scale.Z) && !isOut(scale.Y, scale.Z));
}

} // namespace tarnwick
