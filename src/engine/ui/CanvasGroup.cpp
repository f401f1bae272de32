#include "engine/ui/CanvasGroup.h"
#include "engine/base/Maths.h"

namespace tarnwick
{

void CanvasGroup::Describe(TypeOf<CanvasGroup>& type)
{
    type.Field("Alpha", &CanvasGroup::Alpha).Range(0, 1);
    type.Field("Interactable", &CanvasGroup::Interactable);
    type.Field("TakesPointer", &CanvasGroup::TakesPointer);
    type.Field("IgnoresParents", &CanvasGroup::IgnoresParents);
    type.Field("OnTop", &CanvasGroup::OnTop);
}

void CanvasGroup::FadeTo(float alpha, float seconds)
{
    _target = alpha;
    _speed = seconds > 0 ? std::abs(alpha - Alpha) / seconds : 0;
    if (_speed == 0)
        Alpha = alpha;
}

void CanvasGroup::advance(float seconds)
{
    if (_speed <= 0)
        return;
    Alpha = MoveTowards(Alpha, _target, _speed * seconds);
    if (Alpha == _target)
        _speed = 0;
}

GroupState GroupState::Below(const CanvasGroup& group) const
{
    GroupState above = group.IgnoresParents ? GroupState() : *this;
    return {above.Alpha * group.Alpha, above.Interactable && group.Interactable,
            above.TakesPointer && group.TakesPointer};
}

GroupState GroupState::Of(const Object& object)
{
    GroupState above = object.Parent() ? Of(*object.Parent()) : GroupState();
    const CanvasGroup* group = object.Find<CanvasGroup>();
    return group && group->IsEnabled() ? above.Below(*group) : above;
}

} // namespace tarnwick
