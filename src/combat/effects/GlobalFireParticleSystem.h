#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "engine/render/ParticleSystem.h"

namespace tarnwick
{

/// Draws the flames of all burning voxels. Hundreds can burn at once, so they share two emitters.
class GlobalFireParticleSystem : public Singleton<GlobalFireParticleSystem>
{
public:
    Ref<ParticleSystem> FireSystem;
    Ref<ParticleSystem> FireSystemBig;
    PooledTemplate FireGroundVFXPool;
    // Used instead of these in the regional edition; see MobileCtrLib::IsCN.
    Ref<ParticleSystem> FireSystem_CN, FireSystemBig_CN;
    PooledTemplate FireGroundVFXPool_CN;
    /// Seconds.
    float GroundImpactVFXLifetime = 2;

    static void Describe(TypeOf<GlobalFireParticleSystem>& type);
    /// Shows one flame. Without this component in the scene, fire is invisible.
    static void SpawnSingleBig(const Vector3& worldPos);
    /// Shows one large flame that flies.
    static void SpawnSingleBig(const Vector3& worldPos, const Vector3& startVelocity, float lifeTime);
    /// Creates the effect for a burning thing that has hit the level.
    static Found<Object> CreateGroundImpactVFX(const Vector3& position);
};

} // namespace tarnwick
