#include "engine/ui/FollowWorldPosition.h"
#include "engine/animation/Tween.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/world/App.h"

namespace tarnwick
{

void FollowWorldPosition::Describe(TypeOf<FollowWorldPosition>& type)
{
    using T = FollowWorldPosition;
    type.Field("AlwaysVisible", &T::AlwaysVisible);
    type.Field("ObjectsToHideWhenBehind", &T::ObjectsToHideWhenBehind);
    type.Field("ObjectsToShowWhenBehind", &T::ObjectsToShowWhenBehind);
    type.Field("AnchoredPositionWhenBehind", &T::AnchoredPositionWhenBehind);
    type.Field("ScaleWhenBehind", &T::ScaleWhenBehind);
    type.Field("HugSidesOfScreenWhenBehind", &T::HugSidesOfScreenWhenBehind);
    type.Field("SideHuggingMargin", &T::SideHuggingMargin);
    type.Field("SideHuggingRotateTarget", &T::SideHuggingRotateTarget);
    type.Field("Margin", &T::Margin);
    type.Field("AnchorPositionOffset", &T::AnchorPositionOffset);
    type.Field("WorldPositionOffset", &T::WorldPositionOffset);
    type.Field("CameraUpWorldOffset", &T::CameraUpWorldOffset);
    type.Field("ScaleWithDistance", &T::ScaleWithDistance);
    type.Field("ScaleMultiplierPerDistance", &T::ScaleMultiplierPerDistance);
    type.Field("BaseScaleMultiplier", &T::BaseScaleMultiplier);
    type.Field("ScaleWithFieldOfView", &T::ScaleWithFieldOfView);
    type.Field("ScaleDividerPerFieldOfView", &T::ScaleDividerPerFieldOfView);
    type.Field("MinScale", &T::MinScale);
    type.Field("MaxScale", &T::MaxScale);
    type.Field("HideAtDistance", &T::HideAtDistance);
    type.Field("HideIfNotVisible", &T::HideIfNotVisible);
    type.Field("RespectCameraRect", &T::RespectCameraRect);
}

bool FollowWorldPosition::isHidden(const Camera& camera, const Vector3& point, float distance) const
{
    if (HideAtDistance > 0 && distance > HideAtDistance)
        return true;
    auto* physics = App::Current().Find<Physics>();
    return HideIfNotVisible && physics &&
           physics->First(Cast::Between(camera.Position(), point).In(App::Current().Layers.Mask({"Environment"})));
}

void FollowWorldPosition::show(bool visible)
{
    if (Rectangle* frame = Find<Rectangle>())
        frame->Alpha = visible ? 1.0f : 0.0f;
}

void FollowWorldPosition::hide()
{
    for (const Ref<Object>& object : ObjectsToHideWhenBehind)
        if (object)
            object->SetActive(false);
    show(false);
}

void FollowWorldPosition::switchObjects(bool isBehind)
{
    for (const Ref<Object>& object : ObjectsToHideWhenBehind)
        if (object)
            object->SetActive(!isBehind && !_forceHidden);
    for (const Ref<Object>& object : ObjectsToShowWhenBehind)
        if (object)
            object->SetActive(isBehind);
}

void FollowWorldPosition::UpdatePosition()
{
    const Camera* camera = Camera::Main();
    Rectangle* frame = Find<Rectangle>();
    const Canvas* canvas = frame ? frame->OnCanvas() : nullptr;
    if (!canvas)
        return;
    if (!camera)
        return hide();
    _isHuggingSides = false;
    Vector3 point = _target + WorldPositionOffset * GetWorldPositionOffsetScale() + camera->Up() * CameraUpWorldOffset;
    // The picture is interpolated between two ticks. A marker placed by the last tick alone would tremble against it.
    const Object& eye = camera->Self();
    Vector3 view = camera->ToViewport(eye.PointToWorld(eye.Drawn().Inverse().Point(point)));
    bool isOffScreen = view.X < 0 || view.X > 1 || view.Y < 0 || view.Y > 1;
    // An orthographic camera may see things that are behind its position.
    bool isBehind = view.Z <= std::min(camera->Near, 0.0f) || (isOffScreen && AlwaysVisible);
    if (isBehind || isHidden(*camera, point, Distance(camera->Position(), point)))
    {
        if (!AlwaysVisible)
            return hide();
        show(true);
        switchObjects(true);
        if (!HugSidesOfScreenWhenBehind)
        {
            frame->SetAnchoredPosition({canvas->Width() / 2, AnchoredPositionWhenBehind.Y});
            Self().SetLocalScale(Vector3::One() * ScaleWhenBehind);
            return;
        }
        hugSide(*camera, *frame, canvas->Size());
    }
    else
    {
        show(true);
        switchObjects(false);
        Vector2 shown(view.X, view.Y);
        if (RespectCameraRect)
            shown = {camera->Viewport.X + camera->Viewport.Width * view.X,
                     camera->Viewport.Y + camera->Viewport.Height * view.Y};
        Vector2 place = canvas->FromViewport(shown) + AnchorPositionOffset;
        if (Margin.X > 0)
            place.X = std::clamp(place.X, Margin.X, canvas->Width() - Margin.X);
        if (Margin.Y > 0)
            place.Y = std::clamp(place.Y, Margin.Y, canvas->Height() - Margin.Y);
        frame->SetAnchoredPosition(place);
    }
    scale(*camera);
}

void FollowWorldPosition::hugSide(const Camera& camera, Rectangle& frame, Vector2 screen)
{
    _isHuggingSides = true;
    Vector3 local = camera.Self().PointToLocal(_target);
    float angle = std::atan2(local.Y, local.X);
    Vector2 centre = screen / 2;
    float corner = std::atan2(centre.Y, centre.X);
    Vector2 way;
    if (std::abs(angle) <= corner)
        way = {centre.X - SideHuggingMargin, (centre.X - SideHuggingMargin) * std::tan(angle)};
    else if (std::abs(angle) >= Pi - corner)
        way = {SideHuggingMargin - centre.X, (SideHuggingMargin - centre.X) * std::tan(angle)};
    else
    {
        way.Y = angle > 0 ? centre.Y - SideHuggingMargin : SideHuggingMargin - centre.Y;
        way.X = way.Y / std::tan(angle);
    }
    frame.SetAnchoredPosition(centre + way);
    if (SideHuggingRotateTarget)
        SideHuggingRotateTarget->SetLocalEuler({0, 0, angle * RadiansToDegrees});
}

void FollowWorldPosition::scale(const Camera& camera)
{
    if (!ScaleWithDistance && !ScaleWithFieldOfView)
        return;
    float scale = _growth;
    if (ScaleWithDistance)
        scale *=
            BaseScaleMultiplier * ScaleMultiplierPerDistance / std::max(Distance(camera.Position(), _target), 0.001f);
    if (ScaleWithFieldOfView && !camera.Orthographic)
        scale *= ScaleDividerPerFieldOfView / camera.FieldOfView;
    if (MinScale > 0)
        scale = std::max(scale, MinScale);
    if (MaxScale > 0)
        scale = std::min(scale, MaxScale);
    Self().SetLocalScale(Vector3::One() * scale);
}

void FollowWorldPosition::PlayScaleAnimation(float seconds)
{
    _growth = 0;
    Self().SetLocalScale({});
    Tween::Value(Self(), "growth", 0.0f, 1.0f, {.Time = seconds},
                 Callback<float>(*this, [this](float growth) { _growth = growth; }));
}

void FollowWorldTransform::Describe(TypeOf<FollowWorldTransform>& type)
{
    type.Base<FollowWorldPosition>();
    type.Field("TargetTransform", &FollowWorldTransform::TargetTransform);
    type.Field("ScaleWorldOffsetWithTransform", &FollowWorldTransform::ScaleWorldOffsetWithTransform);
    type.Field("ScaleWorldOffsetMultiplier", &FollowWorldTransform::ScaleWorldOffsetMultiplier);
}

void FollowWorldTransform::OnLateFrame()
{
    if (!TargetTransform)
        return;
    SetTargetPosition(TargetTransform->Drawn().Origin);
    UpdatePosition();
}

float FollowWorldTransform::GetWorldPositionOffsetScale() const
{
    float height = TargetTransform ? TargetTransform->LocalScale().Y : 1;
    return ScaleWorldOffsetWithTransform && height > 1 ? 1 + (height - 1) * ScaleWorldOffsetMultiplier : 1;
}

} // namespace tarnwick
