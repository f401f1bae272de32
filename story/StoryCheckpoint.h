#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

/// Where the player, or his ally, goes on in a level of the story that hides the arena. Of those whose section is shown
/// the first counts. It is also a zone, which fires when he has come, as if he had walked into it; nothing else fires
/// it.
class StoryCheckpoint : public LevelEditorBaseTrigger
{
public:
    /// Chapter 4 then begins in a guard's body, and elsewhere in a spearman's.
    bool IsFirstCheckpoint = false;
    /// He comes in the body that he had last, with as many transfers.
    bool PreserveEnemyTypeAndTransferCount = false;
    bool DontSpawnPlayer = false;
    /// For the ally, and not for the player.
    bool SpawnStoryAlly = false;
    /// In place of a body of his own.
    bool MindTransferToNearestEnemy = false;
    /// With PreserveEnemyTypeAndTransferCount: the bodies that the run remembers.
    bool RestoreTransferTypeFromSnapshot = false;

    static void Describe(TypeOf<StoryCheckpoint>& type);

    // By whoever brings the player into the level, in this order.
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
