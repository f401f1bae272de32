#pragma once
#include "engine/render/ParticleSystem.h"
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class FollowWorldTransform;

/// Plays particles when one of its trigger zones is activated.
class TriggeredVFX : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, separated by commas.
    std::string ActivationTriggers;
    bool OnlyTriggerOnce = false;
    /// Minimum number of seconds between activations. Also applies from the start of the game.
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

/// Shows an effect on the screen, above its object, when one of its trigger zones is activated.
class UIVFXSpawner : public SimpleTriggerReceiver
{
public:
    float ScaleMultiplier = 1;
    Ref<FollowWorldTransform> UITemplate;

    static void Describe(TypeOf<UIVFXSpawner>& type);
    /// Does nothing within 0.2 seconds of the last effect.
    void SpawnVFX();

protected:
    void activateFromTrigger() override { SpawnVFX(); }

private:
    double _lastTimeSpawned = -1;
};

} // namespace tarnwick
