#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

/// Loads another level next to the current one, once, when one of its zones fires. When the level has loaded, the zone
/// on its own object fires.
class LevelLoader : public SimpleTriggerReceiver
{
public:
    std::string LevelID;
    /// If true, the run continues in that level.
    bool SetAsCurrent = true;

    static void Describe(TypeOf<LevelLoader>& type);
    void LoadLevel();

protected:
    void activateFromTrigger() override { LoadLevel(); }

private:
    void onLevelLoaded();

    bool _hasActivated = false;
};

/// Removes the levels that the player has left behind, once, when one of its zones fires.
class LevelUnloader : public SimpleTriggerReceiver
{
public:
    /// Also removes every robot except the player's.
    bool UnloadEnemies = false;
    bool CleanUpGarbage = false;

    static void Describe(TypeOf<LevelUnloader>& type);
    void UnloadLevel();

protected:
    void activateFromTrigger() override { UnloadLevel(); }

private:
    bool _hasActivated = false;
};

} // namespace tarnwick
