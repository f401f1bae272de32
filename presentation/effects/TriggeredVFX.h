#pragma once
#include "engine/render/ParticleSystem.h"
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class FollowWorldTransform;

/// Plays particles when one of its zones fires.
class TriggeredVFX : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, with commas.
    std::string ActivationTriggers;
    bool OnlyTriggerOnce = false;
    /// Seconds. They also count from the start of the game.
    float WaitBetweenActivations = 0;
    Ref<ParticleSystem> Particles;

    static void Describe(TypeOf<TriggeredVFX>& type);

    void PlayParticleSystem();
    void StopParticleSystem();

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(ActivationTriggers, option);
    }
    void OnStarted() override;

private:
    double _lastTimeTriggered = -1;
};

/// Puts an effect onto the screen, over its object, when one of its zones fires.
class UIVFXSpawner : public SimpleTriggerReceiver
{
public:
    float ScaleMultiplier = 1;
    Ref<FollowWorldTransform> UITemplate;

    static void Describe(TypeOf<UIVFXSpawner>& type);
    /// Nothing within a fifth of a second of the last.
    void SpawnVFX();

protected:
    void activateFromTrigger() override { SpawnVFX(); }

private:
    double _lastTimeSpawned = -1;
};

} // namespace tarnwick
