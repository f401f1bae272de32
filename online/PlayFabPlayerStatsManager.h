#pragma once
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

struct BackendAnswer;

struct PlayFabPlayerStats
{
    int LastBotStandingWins = 0;
    /// How often the backend has begun to count anew.
    uint32_t LastBotStandingWinsVersion = 0;
};

/// Reads the statistics that the backend keeps of players.
class PlayFabPlayerStatsManager : public Singleton<PlayFabPlayerStatsManager>
{
public:
    static constexpr const char* LastBotStandingWinsKey = "LastBotStandingWinsLive";
    /// After the service was not available: thousands may be waiting for it.
    static constexpr double SecondsBeforeNextLogin = 5;

    /// From now on it reads after every login.
    void Initialize();
    /// The player's own, whatever the id; that says where they are kept. Nobody is called after an error.
    void LoadPlayerStats(const std::string& playFabID, Callback<> completeCallback);

    /// Null until they have been read.
    const PlayFabPlayerStats* GetPlayerStats(const std::string& playFabID) const;
    const PlayFabPlayerStats* GetLocalPlayerStats() const;
    /// 0 until they have been read.
    int GetLocalLastBotStandingWins() const;

private:
    void onLoggedIn();
    Routine logInAgain();
    void onStatistics(const std::string& playFabID, const BackendAnswer& answer);

    bool _hasAddedEventListeners = false;
    std::map<std::string, PlayFabPlayerStats> _playerStats;
};

} // namespace tarnwick
