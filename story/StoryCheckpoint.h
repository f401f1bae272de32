#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Where the player, or his ally, goes on in a level of the story.
class StoryCheckpoint : public Component
{
public:
    bool DontSpawnPlayer = false, MindTransferToNearestEnemy = false, SpawnStoryAlly = false;

    void OnPlayerAboutToSpawn() { NotYet(); }
    void OnPlayerSpawned() { NotYet(); }
    void TriggerMindTransferToNearestEnemy() { NotYet(); }
};

} // namespace tarnwick
