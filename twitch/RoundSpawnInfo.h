#pragma once
#include "twitch/TwitchSpawnRequestData.h"
#include <map>

namespace tarnwick
{

/// What has been sent into one fight, and by whom. Names of viewers count in any case.
class RoundSpawnInfo
{
public:
    /// From now on it counts, whether its robot arrives or not.
    void TrackSpawnRequestData(const TwitchSpawnRequest& request);
    bool IsTracking(const TwitchSpawnRequestData& request) const;
    // On their way with one of the audience.
    void TrackSpawningEnemyFromAudience() { ++_numEnemiesInSpawnAnimation; }
    /// "TwitchEnemySpawnedFromAudience" follows.
    void TrackDoneSpawningEnemyFromAudience();
    bool IsMidSpawningAnEnemy() const { return _numEnemiesInSpawnAnimation > 0; }
    void OnEnemySpawnedFromLevelSpawnPoint() { ++_numEnemiesSpawnedFromLevelSpawnPoints; }

    /// Helpers of the player count too.
    int NumEnemiesSpawned() const;
    /// Whether there is anybody to fight among them.
    bool HasOpponents() const;
    /// Without those on their way.
    int GetNumEnemiesVisuallySpawned() const { return NumEnemiesSpawned() - _numEnemiesInSpawnAnimation; }
    int GetNumEnemiesSpawnedFromViewers() const;
    /// Riders do not count.
    int GetNumSpawnedOfEnemyType(const std::string& spawnID) const;
    int GetNumEnemiesSpawned(const std::string& userName) const;
    /// Those for which there was no place, too.
    std::vector<TwitchSpawnRequest> GetViewersRobotsOnTheirWay() const;
    /// Null for none.
    const std::vector<TwitchSpawnRequest>* TryGetSpawnRequestForUser(const std::string& userName) const;

private:
    std::map<std::string, int> _enemyTypeSpawnCountDictionary;
    /// By viewer, in small letters; those of the game have no name.
    std::map<std::string, std::vector<TwitchSpawnRequest>> _userEnemySpawnsThisRound;
    int _numEnemiesInSpawnAnimation = 0, _numEnemiesSpawnedFromLevelSpawnPoints = 0;
};

} // namespace tarnwick
