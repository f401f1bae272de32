#pragma once
#include "twitch/TwitchSpawnRequestData.h"
#include <map>

namespace tarnwick
{

/// What has been sent into one fight, and by whom. Letter case in viewers' names does not matter.
class RoundSpawnInfo
{
public:
    /// From now on the request counts, whether its robot arrives or not.
    void TrackSpawnRequestData(const TwitchSpawnRequest& request);
    bool IsTracking(const TwitchSpawnRequestData& request) const;
    /// An ally that a cheer bot has left behind. It does not count towards the size of the fight.
    void TrackAward(const TwitchSpawnRequest& request) { _awards.push_back(request); }
    // Robots that are on their way with a member of the audience.
    void TrackSpawningEnemyFromAudience() { ++_numEnemiesInSpawnAnimation; }
    /// Sends "TwitchEnemySpawnedFromAudience".
    void TrackDoneSpawningEnemyFromAudience();
    bool IsMidSpawningAnEnemy() const { return _numEnemiesInSpawnAnimation > 0; }
    void OnEnemySpawnedFromLevelSpawnPoint() { ++_numEnemiesSpawnedFromLevelSpawnPoints; }

    /// Includes the player's allies.
    int NumEnemiesSpawned() const;
    /// True if any of them fights against the player.
    bool HasOpponents() const;
    /// Excludes those that are still on their way.
    int GetNumEnemiesVisuallySpawned() const { return NumEnemiesSpawned() - _numEnemiesInSpawnAnimation; }
    int GetNumEnemiesSpawnedFromViewers() const;
    /// Includes riders.
    int GetNumSpawnedOfEnemyType(const std::string& spawnID) const;
    int GetNumEnemiesSpawned(const std::string& userName) const;
    /// Includes those for which no place was found.
    std::vector<TwitchSpawnRequest> GetViewersRobotsOnTheirWay() const;
    /// Returns what viewers would lose if the fight started again: all that are on their way or still alive.
    std::vector<TwitchSpawnRequest> GetViewersRobotsToSave() const;
    /// Null if the viewer has sent none.
    const std::vector<TwitchSpawnRequest>* TryGetSpawnRequestForUser(const std::string& userName) const;

private:
    std::vector<TwitchSpawnRequest> viewersRobots(bool (*isWanted)(const TwitchSpawnRequest&)) const;

    std::map<std::string, int> _enemyTypeSpawnCountDictionary;
    /// Keyed by viewer in lower case. The key is empty for robots that the game has sent itself.
    std::map<std::string, std::vector<TwitchSpawnRequest>> _userEnemySpawnsThisRound;
    std::vector<TwitchSpawnRequest> _awards;
    int _numEnemiesInSpawnAnimation = 0, _numEnemiesSpawnedFromLevelSpawnPoints = 0;
};

} // namespace tarnwick
