#pragma once
#include "engine/world/Routine.h"
#include "flow/LevelTags.h"

namespace tarnwick
{

class MultiplayerLevelState;
class MultiplayerMatchManager;

/// Chooses and loads the levels of a match. The server chooses each level and writes its id into the match's
/// MultiplayerLevelState. Every peer, including the server, spawns the level with that id.
class MatchLevels
{
public:
    explicit MatchLevels(MultiplayerMatchManager& match) : _match(match) {}

    void OnLevelStateCreated(MultiplayerLevelState& levelState);
    bool HasLoadedCurrentLevel() const;
    bool IsLoading() const { return _loading.IsRunning(); }

    // For the server.
    void SwitchToRandomLevel(LevelTags includeTags, LevelTags excludeTags);
    /// Called at the start of a match. The MatchLeader of the mode is created once there is a level.
    Routine EnsureLevelDataLoadedThenPickLevel();

private:
    void refreshCurrentLevel();
    void chooseLevel(LevelTags includeTags, LevelTags excludeTags);
    Routine loadLevel(std::string levelID);
    void giveUp(const std::string& levelID);
    [[noreturn]] static void fail(const std::string& reason);

    MultiplayerMatchManager& _match;
    Ref<MultiplayerLevelState> _levelState;
    bool _isWaitingForChallenge = false;
    /// The level that is loaded or being loaded.
    std::string _loadedLevelID;
    Running _loading;
};

} // namespace tarnwick
