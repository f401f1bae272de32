#pragma once
#include "engine/world/Routine.h"
#include "flow/LevelTags.h"

namespace tarnwick
{

class MultiplayerLevelState;
class MultiplayerMatchManager;

/// Which levels a match plays. The server chooses each and writes its id into the match's MultiplayerLevelState; every
/// peer, the server too, spawns what stands there.
class MatchLevels
{
public:
    explicit MatchLevels(MultiplayerMatchManager& match) : _match(match) {}

    void OnLevelStateCreated(MultiplayerLevelState& levelState);
    bool HasLoadedCurrentLevel() const;

    // On the server.
    void SwitchToRandomLevel(LevelTags includeTags, LevelTags excludeTags);
    /// The beginning of a match. What leads its mode comes into the world once there is a level.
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
    /// The one that is there, or on its way.
    std::string _loadedLevelID;
    Running _loading;
};

} // namespace tarnwick
