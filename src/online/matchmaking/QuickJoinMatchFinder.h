#pragma once
#include "net/schema/GameMode.h"
#include "online/matchmaking/RegionPing.h"
#include <deque>

namespace tarnwick
{

/// Finds the best open public game of several modes, but does not join it. Each instance serves one search.
class QuickJoinMatchFinder : public Component
{
public:
    /// Seconds of game time between an answer and the next request.
    static constexpr double DelayBetweenAPIRequests = 2.55;
    /// Games in regions with a higher ping, in milliseconds, are ignored. But the closest region that can start new
    /// games always counts, as in other searches. On a slow line, a download makes all regions seem far.
    static constexpr int MaxPingTime = 150;

    /// `regionPings` are sorted by ping. If there is simply no open game, the answer passed to `matchmakeErrorCallback`
    /// contains no error.
    void FindBestGame(const std::vector<GameMode>& acceptableGameModes, const std::vector<RegionPing>& regionPings,
                      Callback<const GameInfo&> readyToConnectCallback, Matchmaking::OnError matchmakeErrorCallback);
    /// No callback is called after this.
    void SetMatchmakingCancelled() { _isMatchmakingCancelled = true; }

    bool hasAcceptablePing(std::optional<BackendRegion> gameInfoRegion) const;
    static bool IsGameFull(const GameInfo& gameInfo);
    /// Negative if the first game is better. Co-op games that wait for partners come first, then Last Bot Standing,
    /// then the game that has been running longest.
    static int SortViableGamesByPriority(const GameInfo& g1, const GameInfo& g2);

private:
    void queryNextGameModeOrDeliverResult();
    void queryGameModeAndAddToList(GameMode gameMode);
    void addViableGames(const std::vector<GameInfo>& games);

    std::deque<GameMode> _gameModesToQuery;
    std::vector<BackendRegion> _allViableRegions;
    /// The region that the player has chosen in the settings. Null if the ping decides.
    std::optional<BackendRegion> _chosenRegion;
    std::vector<GameInfo> _allViableGames;
    Callback<const GameInfo&> _onReadyToConnect;
    Matchmaking::OnError _onMatchmakeError;
    bool _isMatchmakingCancelled = false;
};

} // namespace tarnwick
