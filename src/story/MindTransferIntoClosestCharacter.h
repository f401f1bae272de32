#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

/// Moves the mind of the player, or of the story's second human, into the nearest enemy. Zones of a level trigger this.
/// Animations can also call the other methods, which control who is in which body.
class MindTransferIntoClosestCharacter : public SimpleTriggerReceiver
{
public:
    /// Applies to the second human instead of the player.
    bool IsForStoryModeAlly = false;

    static void Describe(TypeOf<MindTransferIntoClosestCharacter>& type);

    /// Works in game modes with mind transfers, in the story, and while a level is playtested.
    void StartMindTransfer();
    /// The active cinematic camera continues with the new body, which does not get control yet.
    void ReassignMainPlayerInCutscene();
    /// Stores the current types of both humans' bodies.
    void SaveCurrentEnemyTypesToSnapshot();
    void RestoreCurrentEnemyTypesToSnapshot();
    /// Gives the player a new body at this object's position.
    void RespawnPlayerHere();

protected:
    void activateFromTrigger() override { StartMindTransfer(); }
};

} // namespace tarnwick
