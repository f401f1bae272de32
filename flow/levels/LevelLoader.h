#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

/// Brings another level beside the one that is there, once, when one of its zones fires. The zone on its own object
/// then tells that this is done.
class LevelLoader : public SimpleTriggerReceiver
{
public:
    std::string LevelID;
    /// The run goes on there.
    bool SetAsCurrent = true;

    static void Describe(TypeOf<LevelLoader>& type);
    void LoadLevel();

protected:
    void activateFromTrigger() override { LoadLevel(); }

private:
    void onLevelLoaded();

    bool _hasActivated = false;
};

/// Clears away the levels that the player has left behind, once, when one of its zones fires.
class LevelUnloader : public SimpleTriggerReceiver
{
public:
    /// Every robot but the player's goes as well.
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
