#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class ParticleSystem;
class WorldAudioSource;

/// A jet of flame along its forward direction: the upgrade robot's, and those of robots that throw fire.
class RepairIncinerator : public Component
{
public:
    float FlameProjectilesPerSecond = 1;
    Ref<ParticleSystem> FlameJetParticleSystem;

    static void Describe(TypeOf<RepairIncinerator>& type);

    void StartIncinerating();
    /// The last flames die by themselves.
    void StopIncincerating();
    /// They are gone at once.
    void Disable();

    void OnCreated() override { Disable(); }
    void OnFrame() override;

private:
    bool _isSprayingFire = false;
    double _nextProjectileSpawnTime = 0;
    Ref<WorldAudioSource> _currentTrapAudio;
};

} // namespace tarnwick
