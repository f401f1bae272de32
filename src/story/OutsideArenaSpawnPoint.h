#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

class CharacterModel;
class ConstructionProps;
class FirstPersonMover;
class ParticleSystem;

/// The place where the robot of an escaped human is built in a level without the arena, and from where it is pushed
/// into the level. Two of these, one per human, form a checkpoint. A run continues at the first pair whose section is
/// shown.
class OutsideArenaSpawnPoint : public Component, public ZoneReceiver
{
public:
    bool IsFirstEscapedHuman = false, IsSecondEscapedHuman = false;
    /// The ids of zones that rebuild a missing ally here, separated by commas.
    std::string RespawnAllyTriggers;
    /// Used only for these zones, and not at the start.
    bool DisableForInitialSpawning = false;
    Ref<Object> SpawnPoint;
    Ref<CharacterModel> CharacterModelOverride;
    /// Shown while nobody is being built.
    Ref<Object> ConstructionProps;
    Ref<ParticleSystem> PushVFX;

    static void Describe(TypeOf<OutsideArenaSpawnPoint>& type);

    void PlayPushVFX();
    void DisablePushVFX();
    /// Ends with the push, after which the robot is free to move. The first robot also starts the round.
    Routine PlayBusinessConstructionSequence(FirstPersonMover& player, tarnwick::ConstructionProps& props);

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(RespawnAllyTriggers, option);
    }
    void OnCreated() override { DisablePushVFX(); }
    void OnStarted() override { bindToZonesInPlay(RespawnAllyTriggers); }
};

} // namespace tarnwick
