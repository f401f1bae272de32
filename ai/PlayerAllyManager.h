#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class Character;
class OutsideArenaSpawnPoint;

/// Spawns and keeps the robots that fight beside the player.
class PlayerAllyManager : public Singleton<PlayerAllyManager>
{
public:
    void Initialize() { NotYet(); }
    /// One of the two humans who got away; without a spawn point, at the one that the level has for him.
    void SpawnPreviousHuman(bool /*isFirstHuman*/, bool /*isMainPlayer*/, OutsideArenaSpawnPoint* /*spawnPoint*/)
    {
        NotYet();
    }
    /// Over a robot that a level has put on the player's side.
    void CreateLevelEditorAllyNameTag(Character&) { NotYet(); }
    void DestroyAllPlayerAllies() { NotYet(); }
    void SetSecondHumanAndCreateNametag(Character&) { NotYet(); }
    void RefreshPlayerUpgrades() { NotYet(); }
    /// One of those two, and not the player himself.
    bool IsStoryModeAlly(const Character&) const
    {
        NotYet();
        return false;
    }
    bool IsFirstEscapedHuman(const Character&) const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
