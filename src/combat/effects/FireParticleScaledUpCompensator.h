#pragma once
#include "engine/render/ParticleSystem.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Makes flames on a stretched object start upright, since rotated flames would be skewed.
class FireParticleScaledUpCompensator : public Component
{
public:
    Ref<Object> TransformToLookAt;
    Ref<ParticleSystem> FireParticles;

    static void Describe(TypeOf<FireParticleScaledUpCompensator>& type);
    void OnStarted() override;
};

} // namespace tarnwick
