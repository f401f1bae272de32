#include "online/PlayFabPlayerStatsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "online/Backend.h"
#include "online/MultiplayerLoginManager.h"

namespace tarnwick
{

namespace
{
struct PlayerStatistic
{
    std::string StatisticName;
    int Value = 0;
    uint32_t Version = 0;

    static void Describe(TypeOf<PlayerStatistic>& type)
    {
        type.Field("StatisticName", &PlayerStatistic::StatisticName);
        type.Field("Value", &PlayerStatistic::Value);
        type.Field("Version", &PlayerStatistic::Version);
    }
};
struct PlayerStatistics
{
    std::vector<PlayerStatistic> Statistics;

    static void Describe(TypeOf<PlayerStatistics>& type) { type.Field("Statistics", &PlayerStatistics::Statistics); }
};
} // namespace

void PlayFabPlayerStatsManager::Initialize()
{
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayfabLoginSuccess, this,
                                                         &PlayFabPlayerStatsManager::onLoggedIn);
}

void PlayFabPlayerStatsManager::onLoggedIn()
{
    LoadPlayerStats(MultiplayerLoginManager::Instance()->GetLocalPlayFabID(), {});
}

void PlayFabPlayerStatsManager::LoadPlayerStats(const std::string& playFabID, Callback<> completeCallback)
{
    if (playFabID.empty())
        return;
    Backend::Call("GetPlayerStatistics",
                  Backend::Fields({{"StatisticNames", Backend::Texts({LastBotStandingWinsKey})}}),
                  Callback<const BackendAnswer&>(*this,
                                                 [this, playFabID, completeCallback](const BackendAnswer& answer)
                                                 {
                                                     onStatistics(playFabID, answer);
                                                     if (!answer.HasFailed())
                                                         completeCallback();
                                                 }));
}

void PlayFabPlayerStatsManager::onStatistics(const std::string& playFabID, const BackendAnswer& answer)
{
    if (answer.Error == BackendError::ServiceUnavailable)
    {
        Start(logInAgain());
        return;
    }
    if (answer.HasFailed())
        return TheLog().Warning(answer.ErrorText());
    PlayFabPlayerStats stats;
    for (const PlayerStatistic& statistic : answer.Read<PlayerStatistics>().Statistics)
        if (statistic.StatisticName == LastBotStandingWinsKey)
            stats = {statistic.Value, statistic.Version};
    _playerStats[playFabID] = stats;
}

Routine PlayFabPlayerStatsManager::logInAgain()
{
    co_await RealSeconds(SecondsBeforeNextLogin);
    MultiplayerLoginManager::Instance()->AuthorizeWithPlayfab(false);
}

const PlayFabPlayerStats* PlayFabPlayerStatsManager::GetPlayerStats(const std::string& playFabID) const
{
    const auto known = _playerStats.find(playFabID);
    return known == _playerStats.end() ? nullptr : &known->second;
}

const PlayFabPlayerStats* PlayFabPlayerStatsManager::GetLocalPlayerStats() const
{
    return GetPlayerStats(MultiplayerLoginManager::Instance()->GetLocalPlayFabID());
}

int PlayFabPlayerStatsManager::GetLocalLastBotStandingWins() const
{
    const PlayFabPlayerStats* own = GetLocalPlayerStats();
    return own ? own->LastBotStandingWins : 0;
}

} // namespace tarnwick
