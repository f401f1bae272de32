#pragma once
#include "core/foundation/TemplateInstantiator.h"
#include "engine/describe/TypeOf.h"
#include "level/objects/ToldToLatecomers.h"

namespace tarnwick
{

class Animator;
class ParticleSystem;
class WorldAudioSource;

/// A nozzle that shoots jets of flame at regular intervals during a fight. The server sends the time at which the first
/// interval began, so every peer fires the same jets.
class FireTrap : public ToldToLatecomers
{
public:
    /// Seconds between two jets; 0 turns the trap off.
    float TimeBetweenJets = 1;
    /// Seconds between its activation and the first jet.
    float InitialTimeOffset = 0;
    bool UsePointLight = false;

    Ref<ParticleSystem> FireParticles;
    float PerTrapPitchVariation = 0, PerFlamePitchVariation = 0;
    float TrapAudioDropOffMultiplier = 1;
    /// The volume that burns. It is switched on DelayBeforeTrigger seconds after the ignition, and off
    /// FireTriggerDuration seconds after it.
    Ref<Object> FireTrigger;
    float DelayBeforeTrigger = 0, FireTriggerDuration = 0;

    static void Describe(TypeOf<FireTrap>& type);

    void OnEnabled() override;
    void OnStarted() override;
    void OnPhysicsStep() override;
    using ToldToLatecomers::OnEvent;
    void OnEvent(FireTrapStartTimeEvent& event) override;

protected:
    void tell(const Route& route) const override;

private:
    void activate();
    void deactivate();
    void onDuelProgressUpdated();
    void leaveOutEarlierJets();
    int jetIndexAt(float serverTime) const;
    /// `begin` can be some time ago.
    void ignite(float begin);

    bool _isActivated = false;
    float _startServerTime = 0;
    int _lastFireActivationIndex = -1;
    float _timeToActivateTrigger = -1, _timeToDisableTrigger = 0;
    float _currentTrapBasePitch = 1;
    Ref<WorldAudioSource> _currentTrapAudio;
    Ref<Animator> _animator;
};

/// Is replaced by a fire trap with these times.
class FireTrapSpawner : public TemplateInstantiator
{
public:
    float TimeBetweenJets = 1, InitialTimeOffset = 0;

    static void Describe(TypeOf<FireTrapSpawner>& type);
    void OnTemplateInstantiated(Object& instance) override;
};

} // namespace tarnwick
