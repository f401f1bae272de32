#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class ParticleSystem;

/// What flares where lasers, bullets and debris meet a shield: one particle each, all of one system.
class GlobalBattleCruiserParticleSystem : public Singleton<GlobalBattleCruiserParticleSystem>
{
public:
    static void Describe(TypeOf<GlobalBattleCruiserParticleSystem>&) {}
    void OnCreated() override;

    /// It lies across that direction.
    void EmitSingle(const Vector3& impactPosition, const Vector3& laserDirection);

private:
    Ref<ParticleSystem> _particleSystem;
};

} // namespace tarnwick
