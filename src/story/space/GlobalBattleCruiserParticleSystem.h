#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class ParticleSystem;

/// The sparks where lasers, bullets and debris hit a shield. One particle per hit, all in a single system.
class GlobalBattleCruiserParticleSystem : public Singleton<GlobalBattleCruiserParticleSystem>
{
public:
    static void Describe(TypeOf<GlobalBattleCruiserParticleSystem>&) {}
    void OnCreated() override;

    /// The particle is perpendicular to that direction.
    void EmitSingle(const Vector3& impactPosition, const Vector3& laserDirection);

private:
    Ref<ParticleSystem> _particleSystem;
};

} // namespace tarnwick
