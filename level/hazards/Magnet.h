#pragma once
#include "engine/session/EntityBehaviour.h"
#include "level/hazards/HazardSpawner.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class ParticleSystem;

/// Pulls all robots near it to it, or pushes them away, in pulses that every peer shows and the server alone acts on.
class Magnet : public EntityBehaviourOf<MagnetState>
{
public:
    /// The range for which its effects are made.
    float DefaultScale = 50;
    Ref<ParticleSystem> AttractionParticleSystem, RepulsionParticleSystem;
    /// A pulse.
    int ParticlesToEmit = 1;

    static void Describe(TypeOf<Magnet>& type);

    /// On the server: how it pulses, and after how many seconds it goes; with 0 it stays.
    void Initialize(float accelerationPerPulse, float waitBetweenPulses, float timeToLive);

    void Attached() override;
    void Detached() override { _isDetached = true; }
    void OnPhysicsStep() override;

private:
    static constexpr float StaysForEver = -1;

    void rescale();
    void refreshVisibility();
    void pulse();
    void moveRobots() const;

    float _accelerationPerPulse = 0;
    /// Clients are not told it, and pace their particles by this.
    float _waitBetweenPulses = 1;
    float _timeToDestroy = StaysForEver;
    float _timeOfLastPulse = 0;
    bool _isDetached = false;
};

/// Where a level has a magnet.
class MagnetSpawner : public HazardSpawner
{
public:
    bool StartActive = false;
    float Range = 50;
    /// Below zero it pushes.
    float AccelerationPerPulse = 5;
    float WaitBetweenPulses = 1;
    /// Robots then move at just that speed after a pulse, however they moved before.
    bool OverrideVelocityEachPulse = false;
    /// Shows the range in the editor.
    Ref<Object> PreviewRangeSphere;

    static void Describe(TypeOf<MagnetSpawner>& type);

    void OnCreated() override;
    void OnFrame() override;

protected:
    void createHazard() override;
};

} // namespace tarnwick
