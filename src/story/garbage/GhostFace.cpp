#include "story/garbage/GhostFace.h"
#include "engine/physics/RigidBody.h"
#include "presentation/effects/DestroyAfterWait.h"

namespace tarnwick
{

namespace
{
void floatAbout(const std::vector<Ref<Object>>& points, const Vector3& rotationSpeed, const MinMaxRange& moveRange)
{
    const float seconds = Time().Delta;
    const Quaternion turn = Quaternion::FromEuler(rotationSpeed * seconds);
    for (Object* point : points)
    {
        if (!point)
            continue;
        const float x = moveRange.GetRandomValue(), y = moveRange.GetRandomValue(), z = moveRange.GetRandomValue();
        point->SetLocalPose(point->LocalPosition() + Vector3(x, y, z) * seconds, point->LocalRotation() * turn);
    }
}

void setFree(const std::vector<Ref<Object>>& points, size_t index)
{
    Object* point = index < points.size() ? points[index].Get() : nullptr;
    if (!point)
        return;
    Random& chance = Chance();
    const float x = chance.Float(-5, 5), y = chance.Float(1.25f, 5), z = chance.Float(-5, 5);
    point->Add<RigidBody>().SetVelocity({x, y, z});
    point->Add<DestroyAfterWait>().SetWaitTime(1);
}
} // namespace

void GhostFace::Describe(TypeOf<GhostFace>& type)
{
    type.Field("FacePoints", &GhostFace::FacePoints);
    type.Field("HairPoints", &GhostFace::HairPoints);
    type.Field("FaceRotationSpeed", &GhostFace::FaceRotationSpeed);
    type.Field("HairRotationSpeed", &GhostFace::HairRotationSpeed);
    type.Field("FaceMoveRange", &GhostFace::FaceMoveRange);
    type.Field("HairMoveRange", &GhostFace::HairMoveRange);
}

void GhostFace::OnFrame()
{
    if (_isDestroyingFace)
        return;
    floatAbout(FacePoints, FaceRotationSpeed, FaceMoveRange);
    floatAbout(HairPoints, HairRotationSpeed, HairMoveRange);
}

void GhostFace::PlayDestroyLoop(float timeToDestroyFace)
{
    if (!std::exchange(_isDestroyingFace, true))
        Start(fallApart(timeToDestroyFace));
}

Routine GhostFace::fallApart(float timeToDestroyFace)
{
    constexpr size_t atATime = 5;
    const size_t count = std::max(FacePoints.size(), HairPoints.size());
    for (size_t i = 0; i < count; ++i)
    {
        setFree(FacePoints, i);
        setFree(HairPoints, i);
        if (i % atATime == 0)
            co_await Seconds(timeToDestroyFace * atATime / static_cast<float>(count));
    }
}

void GhostFaceAnimator::Describe(TypeOf<GhostFaceAnimator>& type)
{
    type.Field("Eye1", &GhostFaceAnimator::Eye1);
    type.Field("Eye2", &GhostFaceAnimator::Eye2);
    type.Field("EyeScaleMultiplier", &GhostFaceAnimator::EyeScaleMultiplier);
    type.Field("EyeBaseScale", &GhostFaceAnimator::EyeBaseScale);
}

void GhostFaceAnimator::SetIntensity(float mouthOpenAmount)
{
    const float scale = EyeBaseScale * (1 + EyeScaleMultiplier * mouthOpenAmount);
    for (Object* eye : {Eye1.Get(), Eye2.Get()})
        if (eye)
            eye->SetLocalScale({scale, scale, scale});
}

} // namespace tarnwick
