#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

/// Moves the player's mind, or that of the story's second human, into the enemy nearest to it. A level's zones do that,
/// and its animations whatever else concerns who is in which body.
class MindTransferIntoClosestCharacter : public SimpleTriggerReceiver
{
public:
    /// It serves the second human in place of the player.
    bool IsForStoryModeAlly = false;

    static void Describe(TypeOf<MindTransferIntoClosestCharacter>& type);

    /// Where minds may move: with that rule, in the story, and while a level is tried out.
    void StartMindTransfer();
    /// The cinematic camera that films goes on with the new body, which gets no control yet.
    void ReassignMainPlayerInCutscene();
    /// The kinds of bodies that both humans are in now.
    void SaveCurrentEnemyTypesToSnapshot();
    void RestoreCurrentEnemyTypesToSnapshot();
    /// A new body, at its own place.
    void RespawnPlayerHere();

protected:
    void activateFromTrigger() override { StartMindTransfer(); }
};

} // namespace tarnwick
