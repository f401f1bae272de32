#pragma once
#include "core/foundation/Singleton.h"
#include <map>

namespace tarnwick
{

struct BackendAnswer;

struct PlayFabPlayerStats
{
    int LastBotStandingWins = 0;
    /// How often the backend has reset the count.
    uint32_t LastBotStandingWinsVersion = 0;
};

/// Reads the players' statistics from the backend.
class PlayFabPlayerStatsManager : public Singleton<PlayFabPlayerStatsManager>
{
public:
    static constexpr const char* LastBotStandingWinsKey = "LastBotStandingWinsLive";
    /// The delay if the service was unavailable. Thousands of players may be waiting for it.
    static constexpr double SecondsBeforeNextLogin = 5;

    /// From now on, it reads the statistics after every login.
    void Initialize();
    /// Always reads the local player's statistics, and stores them under the given id. There is no callback after an
    /// error.
    void LoadPlayerStats(const std::string& playFabID, Callback<> completeCallback);

    /// Null until the statistics have been read.
    const PlayFabPlayerStats* GetPlayerStats(const std::string& playFabID) const;
    const PlayFabPlayerStats* GetLocalPlayerStats() const;
    /// 0 until the statistics have been read.
    int GetLocalLastBotStandingWins() const;

private:
    void onLoggedIn();
    Routine logInAgain();
    void onStatistics(const std::string& playFabID, const BackendAnswer& answer);

    bool _hasAddedEventListeners = false;
    std::map<std::string, PlayFabPlayerStats> _playerStats;
};

} // namespace tarnwick
