#include "online/matchmaking/QuickJoinMatchFinder.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "online/GameModeExtensions.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "twitch/VersionNumberManager.h"

namespace tarnwick
{

void QuickJoinMatchFinder::FindBestGame(const std::vector<GameMode>& acceptableGameModes,
                                        const std::vector<RegionPing>& regionPings,
                                        Callback<const GameInfo&> readyToConnectCallback,
                                        Matchmaking::OnError matchmakeErrorCallback)
{
    _gameModesToQuery.assign(acceptableGameModes.begin(), acceptableGameModes.end());
    // The first region that can start new games, or else the first of all.
    const auto closest = std::ranges::max_element(regionPings, {}, &RegionPing::HasNewGameSlotCurrentlyAvailable);
    for (const RegionPing& ping : regionPings)
    {
        if (ping.PingTime <= MaxPingTime || &ping == &*closest)
            _allViableRegions.push_back(ping.Region);
        if (ping.IsOverride)
            _chosenRegion = ping.Region;
    }
    _onReadyToConnect = std::move(readyToConnectCallback);
    _onMatchmakeError = std::move(matchmakeErrorCallback);
    queryNextGameModeOrDeliverResult();
}

void QuickJoinMatchFinder::queryNextGameModeOrDeliverResult()
{
    if (_isMatchmakingCancelled)
        return;
    if (!_gameModesToQuery.empty())
    {
        const GameMode next = _gameModesToQuery.front();
        _gameModesToQuery.pop_front();
        return queryGameModeAndAddToList(next);
    }
    const auto best = std::ranges::min_element(_allViableGames, [](const GameInfo& a, const GameInfo& b)
                                               { return SortViableGamesByPriority(a, b) < 0; });
    if (best == _allViableGames.end())
        return _onMatchmakeError(BackendAnswer{});
    _onReadyToConnect(*best);
}

void QuickJoinMatchFinder::queryGameModeAndAddToList(GameMode gameMode)
{
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::QuickJoinCheckingGameMode, gameMode);
    const bool isCrossNetwork =
        SettingsManager::Instance()->GetCachedMultiplayerCrossNetworkPlayEnabled() == CrossNetworkEnabledState::Enabled;
    // Players can join Last Bot Standing during a match, and take part in the next one.
    const TagFilter filter{.Excludes = {gameMode == GameMode::BattleRoyale
                                            ? TagFilter::GetFakeIncludeDictionary()
                                            : TagFilter::GetExludeTagsDictionary_DontJoinGamesInProgress()}};
    Matchmaking::GetCurrentGames(VersionNumberManager::Instance()->GetVersionStringForServerConnect(),
                                 isCrossNetwork ? GameModeExtensions::GetGameModeString(gameMode)
                                                : GameModeExtensions::GetGameModeStringWithPlatform(gameMode),
                                 filter,
                                 Callback<const std::vector<GameInfo>&>(this, &QuickJoinMatchFinder::addViableGames),
                                 Callback<const BackendAnswer&>(*this,
                                                                [this](const BackendAnswer& error)
                                                                {
                                                                    if (!_isMatchmakingCancelled)
                                                                        _onMatchmakeError(error);
                                                                }),
                                 _chosenRegion);
}

void QuickJoinMatchFinder::addViableGames(const std::vector<GameInfo>& games)
{
    if (_isMatchmakingCancelled)
        return;
    // A server stays open for a while after everybody has left. If the player has just given up a search, they may
    // still be listed in the game that was started for them.
    const auto isOther = [own = MultiplayerLoginManager::Instance()->GetLocalPlayFabID()](const std::string& player)
    { return player != own; };
    for (const GameInfo& game : games)
        if (hasAcceptablePing(game.Region) && !IsGameFull(game) && std::ranges::any_of(game.PlayerUserIds, isOther))
            _allViableGames.push_back(game);
    After(DelayBetweenAPIRequests, [this] { queryNextGameModeOrDeliverResult(); });
}

bool QuickJoinMatchFinder::hasAcceptablePing(std::optional<BackendRegion> gameInfoRegion) const
{
    return gameInfoRegion && std::ranges::count(_allViableRegions, *gameInfoRegion) > 0;
}

bool QuickJoinMatchFinder::IsGameFull(const GameInfo& gameInfo)
{
    return static_cast<int>(gameInfo.PlayerUserIds.size()) >=
           MultiplayerMatchmakingManager::Instance()->GetMaxPlayersForPublicGameMode(gameInfo.GameMode);
}

int QuickJoinMatchFinder::SortViableGamesByPriority(const GameInfo& g1, const GameInfo& g2)
{
    const auto waitsForPartners = [](const GameInfo& game)
    {
        return game.PlayerUserIds.size() <= 1 &&
               (game.GameMode == GameModeStrings::EndlessCoop || game.GameMode == GameModeStrings::CoopChallenge);
    };
    const auto rank = [&](const GameInfo& game) {
        return waitsForPartners(game) ? 0 : game.GameMode == GameModeStrings::BattleRoyale ? 1 : 2;
    };
    if (rank(g1) != rank(g2))
        return rank(g1) < rank(g2) ? -1 : 1;
    return g1.RunTime > g2.RunTime ? -1 : g1.RunTime < g2.RunTime ? 1 : 0;
}

} // namespace tarnwick
