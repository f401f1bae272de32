#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class ParticleSystem;
class WorldAudioSource;

/// A jet of flame along its forward axis, used by the upgrade robot and by robots that throw fire.
class RepairIncinerator : public Component
{
public:
    float FlameProjectilesPerSecond = 1;
    Ref<ParticleSystem> FlameJetParticleSystem;

    static void Describe(TypeOf<RepairIncinerator>& type);

    void StartIncinerating();
    /// The last flames burn out by themselves.
    void StopIncincerating();
    /// Removes all flames immediately.
    void Disable();

    void OnCreated() override { Disable(); }
    void OnFrame() override;

private:
    bool _isSprayingFire = false;
    double _nextProjectileSpawnTime = 0;
    Ref<WorldAudioSource> _currentTrapAudio;
};

} // namespace tarnwick
