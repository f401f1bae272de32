/*
 * Switches off the rotation of flames once, at the start, if the object they belong to is
 * stretched unevenly. Later changes of the scale are not noticed.
 */
#include "combat/effects/FireParticleScaledUpCompensator.h"
#include "engine/base/Maths.h"

namespace tarnwick
{

void FireParticleScaledUpCompensator::Describe(TypeOf<FireParticleScaledUpCompensator>& type)
{
    type.Field("TransformToLookAt", &FireParticleScaledUpCompensator::TransformToLookAt);
    type.Field("FireParticles", &FireParticleScaledUpCompensator::FireParticles);
}

void FireParticleScaledUpCompensator::OnStarted()
{
    const Vector3& scale = TransformToLookAt->LocalScale();
    // A scale of (2, 2, 2) keeps the random rotation, while (1, 2, 1) loses it.
    if (Approximately(scale.X, scale.Y) && Approximately(scale.X, scale.Z))
        return;
    FireParticles->RandomRotation = false;
    FireParticles->StartRotation = {};
}

} // namespace tarnwick
