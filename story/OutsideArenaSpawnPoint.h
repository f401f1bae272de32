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

/// Where the robot of a human who got away is built, in a level without the arena, and thrown into it. Two of them, one
/// for each human, are a checkpoint: a run goes on at the first pair whose section is shown.
class OutsideArenaSpawnPoint : public Component, public ZoneReceiver
{
public:
    bool IsFirstEscapedHuman = false, IsSecondEscapedHuman = false;
    /// The ids of zones, with commas, that have an ally who is missing built here.
    std::string RespawnAllyTriggers;
    /// It serves these zones alone.
    bool DisableForInitialSpawning = false;
    Ref<Object> SpawnPoint;
    Ref<CharacterModel> CharacterModelOverride;
    /// What stands there while nobody is being built.
    Ref<Object> ConstructionProps;
    Ref<ParticleSystem> PushVFX;

    static void Describe(TypeOf<OutsideArenaSpawnPoint>& type);

    void PlayPushVFX();
    void DisablePushVFX();
    /// Ends with the push, after which the robot is free. The round begins with the first.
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
