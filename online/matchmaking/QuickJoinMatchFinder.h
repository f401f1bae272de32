#pragma once
#include "net/schema/GameMode.h"
#include "online/matchmaking/RegionPing.h"
#include <deque>

namespace tarnwick
{

/// Finds the best public game that is open, of several modes. It joins none. Each serves one search.
class QuickJoinMatchFinder : public Component
{
public:
    /// Seconds of game time between an answer and the next question.
    static constexpr double DelayBetweenAPIRequests = 2.55;
    /// Milliseconds; games in regions further than that are left out.
    static constexpr int MaxPingTime = 150;

    /// The answer of `matchmakeErrorCallback` tells no error where there is simply no open game.
    void FindBestGame(const std::vector<GameMode>& acceptableGameModes, const std::vector<RegionPing>& regionPings,
                      Callback<const GameInfo&> readyToConnectCallback, Matchmaking::OnError matchmakeErrorCallback);
    /// Nobody is called any more.
    void SetMatchmakingCancelled() { _isMatchmakingCancelled = true; }

    bool hasAcceptablePing(std::optional<BackendRegion> gameInfoRegion) const;
    static bool IsGameFull(const GameInfo& gameInfo);
    /// Below zero when the first is the better one: those that wait for partners, then the last bots standing, then
    /// what runs longest.
    static int SortViableGamesByPriority(const GameInfo& g1, const GameInfo& g2);

private:
    void queryNextGameModeOrDeliverResult();
    void queryGameModeAndAddToList(GameMode gameMode);
    void addViableGames(const std::vector<GameInfo>& games);

    std::deque<GameMode> _gameModesToQuery;
    std::vector<BackendRegion> _allViableRegions;
    /// The one that the player prefers; none if he leaves that to his line.
    std::optional<BackendRegion> _chosenRegion;
    std::vector<GameInfo> _allViableGames;
    Callback<const GameInfo&> _onReadyToConnect;
    Matchmaking::OnError _onMatchmakeError;
    bool _isMatchmakingCancelled = false;
};

} // namespace tarnwick
