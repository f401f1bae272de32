#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

/// The place where the player or their ally continues in a story level without the arena. The first checkpoint whose
/// section is shown is used. It is also a zone, which fires when the player has spawned there, as if they had walked
/// into it. Nothing else triggers it.
class StoryCheckpoint : public LevelEditorBaseTrigger
{
public:
    /// If set, the player starts chapter 4 in a guard's body, otherwise in a spearman's.
    bool IsFirstCheckpoint = false;
    /// If true, the player keeps their last type of body and number of mind transfers.
    bool PreserveEnemyTypeAndTransferCount = false;
    bool DontSpawnPlayer = false;
    /// For the ally instead of the player.
    bool SpawnStoryAlly = false;
    /// Moves the player into the nearest enemy, instead of giving them a body of their own.
    bool MindTransferToNearestEnemy = false;
    /// With PreserveEnemyTypeAndTransferCount: uses the stored types of bodies of the run.
    bool RestoreTransferTypeFromSnapshot = false;

    static void Describe(TypeOf<StoryCheckpoint>& type);

    // Called in this order by the code that spawns the player.
    void OnPlayerAboutToSpawn();
    void TriggerMindTransferToNearestEnemy();
    void OnPlayerSpawned();

private:
    void setBodyAndTransfers() const;
    void showSections() const;
    Routine fireAtEndOfFrame();
    Routine moveMindIntoNearestEnemy();
};

} // namespace tarnwick
