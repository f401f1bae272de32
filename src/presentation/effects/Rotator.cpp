#include "presentation/effects/Rotator.h"

namespace tarnwick
{

namespace
{
Vector3 anyWithin(const Vector3& most) { return Chance().Vector(-most, most); }
} // namespace

void Rotator::Describe(TypeOf<Rotator>& type)
{
    type.Field("RotationSpeed", &Rotator::RotationSpeed);
    type.Field("IsRandom", &Rotator::IsRandom);
    type.Field("RandomStartRotation", &Rotator::RandomStartRotation);
}

void Rotator::OnCreated()
{
    _rotationSpeed = IsRandom ? anyWithin(RotationSpeed) : RotationSpeed;
    if (RandomStartRotation.Length() > 1)
        Self().SetLocalEuler(anyWithin(RandomStartRotation));
}

void Rotator::OnFrame()
{
    Self().SetLocalRotation(Self().LocalRotation() * Quaternion::FromEuler(_rotationSpeed * Time().Delta));
}

} // namespace tarnwick
