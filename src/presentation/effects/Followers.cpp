/*
 * Aligns an object's rotation or position in each frame with a fixed angle, a camera, its own path
 * or another object, or one camera's field of view with another's. The two classes that face a
 * camera compute the direction as the camera's position minus their own and hand it to SetForward.
 * A factor of -1 shows the other side.
 */
#include "presentation/effects/Followers.h"
#include "core/foundation/TimeManager.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

void KeepRotation::Describe(TypeOf<KeepRotation>& type)
{
    type.Field("TargetEulerAngles", &KeepRotation::TargetEulerAngles);
}

void FaceTowardsCamera::Describe(TypeOf<FaceTowardsCamera>& type)
{
    type.Field("FlipDirection", &FaceTowardsCamera::FlipDirection);
}

void FaceTowardsCamera::OnFrame()
{
    // The camera found first is kept while its object is active, even if another becomes the main
    // one. If there is no main camera, the old one stays in use.
    if (!_mainCamera || !_mainCamera->Self().IsActive())
        if (Camera* main = Camera::Main())
            _mainCamera = main;
    if (_mainCamera)
        Self().SetForward((_mainCamera->Position() - Position()) * (FlipDirection ? -1.0f : 1.0f));
}

void Billboard_LookAtCamera::Describe(TypeOf<Billboard_LookAtCamera>& type)
{
    type.Field("Always_UpRight", &Billboard_LookAtCamera::Always_UpRight);
    type.Field("Face_Backwards", &Billboard_LookAtCamera::Face_Backwards);
}

void Billboard_LookAtCamera::OnFrame()
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return;
    const Vector3 way = camera->Position() - Position();
    Self().SetForward((Always_UpRight ? way.Flat() : way) * (Face_Backwards ? -1.0f : 1.0f));
}

void RocketPositionDiffRotator::OnFrame()
{
    if (TimeManager::Instance()->IsGamePaused())
        return;
    // The exchange stores the current position and yields the previous one, so the vector points
    // against the movement. More than 0.05 units per frame counts as moving, which is 3 units per
    // second at 60 frames.
    const Vector3 back = std::exchange(_positionLastFrame, Position()) - Position();
    Self().TurnTowards(back.Length() > 0.05f ? Quaternion::Look(back) : Quaternion::FromEuler({90, 0, 0}),
                       360 * Time().Delta);
}

void SynchTransformPosition::Describe(TypeOf<SynchTransformPosition>& type)
{
    type.Field("TransformToFollow", &SynchTransformPosition::TransformToFollow);
}

void SynchTransformPosition::OnFrame()
{
    if (TransformToFollow)
        Self().SetPosition(TransformToFollow->Position());
}

void SynchCameraFieldOfView::Describe(TypeOf<SynchCameraFieldOfView>& type)
{
    type.Field("OurCamera", &SynchCameraFieldOfView::OurCamera);
    type.Field("TargetCamera", &SynchCameraFieldOfView::TargetCamera);
}

} // namespace tarnwick
