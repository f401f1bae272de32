#include "story/space/PlanetCollider.h"
#include "story/space/SpaceCombatManager.h"

namespace tarnwick
{

void PlanetCollider::Describe(TypeOf<PlanetCollider>& type)
{
    type.Field("UnscaledRadius", &PlanetCollider::UnscaledRadius);
    type.Field("PushbackVelocity", &PlanetCollider::PushbackVelocity);
}

void PlanetCollider::OnEnabled()
{
    if (SpaceCombatManager* space = SpaceCombatManager::Instance())
        space->TrackPlanet(*this);
}

void PlanetCollider::OnDisabled()
{
    if (SpaceCombatManager* space = SpaceCombatManager::Instance())
        space->UntrackPlanet(*this);
}

void PlanetCollider::OnFrame()
{
    const Vector3& scale = Self().LocalScale();
    _maxScale = std::max({scale.X, scale.Y, scale.Z});
    EndFrameSteps();
}

void PlanetRotate::Describe(TypeOf<PlanetRotate>& type)
{
    type.Field("InitialOrientation", &PlanetRotate::InitialOrientation);
    type.Field("RotationOrientation", &PlanetRotate::RotationOrientation);
    type.Field("CurrentOrientation", &PlanetRotate::CurrentOrientation);
}

void PlanetRotate::OnFrame()
{
    CurrentOrientation += RotationOrientation * (Time().Delta * GlobalSpeedup);
    Self().SetLocalRotation(Quaternion::FromEuler(InitialOrientation) * Quaternion::FromEuler(CurrentOrientation));
}

} // namespace tarnwick
