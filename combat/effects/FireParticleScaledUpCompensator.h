#pragma once
#include "engine/render/ParticleSystem.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Flames on an object that is stretched start upright: turned, they would be skewed.
class FireParticleScaledUpCompensator : public Component
{
public:
    Ref<Object> TransformToLookAt;
    Ref<ParticleSystem> FireParticles;

    static void Describe(TypeOf<FireParticleScaledUpCompensator>& type);
    void OnStarted() override;
};

} // namespace tarnwick
