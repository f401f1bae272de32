#pragma once
#include "engine/session/EntityBehaviour.h"
#include "level/hazards/HazardSpawner.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class ParticleSystem;

/// Attracts or repels all nearby robots in pulses. Every peer shows the pulses; only the server moves robots.
class Magnet : public EntityBehaviourOf<MagnetState>
{
public:
    /// The range that its particle effects were made for.
    float DefaultScale = 50;
    Ref<ParticleSystem> AttractionParticleSystem, RepulsionParticleSystem;
    /// Particles per pulse.
    int ParticlesToEmit = 1;

    static void Describe(TypeOf<Magnet>& type);

    /// Call this on the server. The magnet disappears after `timeToLive` seconds; with 0 it stays.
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
    /// Not sent to clients, which pace their particles by this default.
    float _waitBetweenPulses = 1;
    float _timeToDestroy = StaysForEver;
    float _timeOfLastPulse = 0;
    bool _isDetached = false;
};

/// Marks where a level has a magnet. The magnet is created as soon as one of the spawner's sections is shown. From then
/// on it stays, since it does not belong to the section itself.
class MagnetSpawner : public HazardSpawner
{
public:
    bool StartActive = false;
    float Range = 50;
    /// A negative value repels robots.
    float AccelerationPerPulse = 5;
    float WaitBetweenPulses = 1;
    /// If true, a pulse replaces the velocity of robots, instead of adding to it.
    bool OverrideVelocityEachPulse = false;
    /// Shows the range in the editor.
    Ref<Object> PreviewRangeSphere;

    static void Describe(TypeOf<MagnetSpawner>& type);

    void OnCreated() override;
    void OnStarted() override {} // not every magnet is there from the start
    void OnFrame() override;

protected:
    void createHazard() override;
};

} // namespace tarnwick
