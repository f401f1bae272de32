#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/render/ParticleSystem.h"

namespace tarnwick
{

/// The flames of all burning voxels: hundreds may burn, so they share two emitters.
class GlobalFireParticleSystem : public Singleton<GlobalFireParticleSystem>
{
public:
    Ref<ParticleSystem> FireSystem;
    Ref<ParticleSystem> FireSystemBig;
    PooledTemplate FireGroundVFXPool;
    // In their place in the regional edition; see MobileCtrLib::IsCN.
    Ref<ParticleSystem> FireSystem_CN, FireSystemBig_CN;
    PooledTemplate FireGroundVFXPool_CN;
    /// Seconds.
    float GroundImpactVFXLifetime = 2;

    static void Describe(TypeOf<GlobalFireParticleSystem>& type);
    /// One flame. Nothing burns visibly while a scene has no such system.
    static void SpawnSingleBig(const Vector3& worldPos);
    /// One large flame that flies.
    static void SpawnSingleBig(const Vector3& worldPos, const Vector3& startVelocity, float lifeTime);
    /// Where something that burns has met the level.
    static Found<Object> CreateGroundImpactVFX(const Vector3& position);
};

} // namespace tarnwick
