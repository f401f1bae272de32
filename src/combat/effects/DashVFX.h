#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class DestroyPooledAfterWait;
class LightExplosion;
class ParticleSystem;

/// The burst behind a dashing robot. It follows the robot, but does not turn with it.
class DashVFX : public Component
{
public:
    /// Seconds until it returns to its pool.
    float TimeToLive = 1;
    Ref<tarnwick::ParticleSystem> ParticleSystem;
    Ref<tarnwick::LightExplosion> LightExplosion;
    Ref<DestroyPooledAfterWait> DestroyPooled;

    static void Describe(TypeOf<DashVFX>& type);
    void PlayVFX(Object& transformToFollow);
    void OnFrame() override;

private:
    Ref<Object> _transformToFollow;
};

} // namespace tarnwick
