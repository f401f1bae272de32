#pragma once
#include "online/GameRequest.h"
#include "online/matchmaking/RegionPing.h"
#include <deque>

namespace tarnwick
{

struct ExpandingMatchFindConfig
{
    std::string GameMode, BuildVersion;
    tarnwick::TagFilter TagFilter;
    tarnwick::GameRequest GameRequest;
};

/// Looks for a game in one region after the other, nearest first. If there is none, it has a server started. A request
/// for a new private game gets a new server at once. Each instance serves one search.
class ExpandingMatchFinder : public Component
{
public:
    /// Real seconds to wait after a region without a game before trying the next one.
    static constexpr double DelayBetweenAPIRequests = 2.55;
    /// Regions with at least this ping, in milliseconds, are skipped.
    static constexpr int MaxPingTime = 150;

    /// `regionPings` must be sorted by ping. `onNoPlaceToCreateError` is called if a server must be started but
    /// `closestToCreateIn` is null.
    void FindMatch(const ExpandingMatchFindConfig& config, const std::vector<RegionPing>& regionPings,
                   std::optional<BackendRegion> closestToCreateIn, Callback<const MatchmakeResult&> onReadyToConnect,
                   Matchmaking::OnError onMatchmakeError, Callback<> onNoPlaceToCreateError);

private:
    void TryNextRegionOrCreateMatch();
    void onRegionCheckComplete(const MatchmakeResult& result);
    Routine tryNextRegionOrCreateMatchAfterDelay();
    void forceCreateNewMatchClosestRegion();
    MatchmakeRequest requestIn(BackendRegion region, bool startsNew) const;
    /// Keeps players who have blocked each other apart.
    void addBlockedUserFilter();

    ExpandingMatchFindConfig _config;
    std::deque<BackendRegion> _regionsLeftToTry;
    std::optional<BackendRegion> _closestRegionAbleToCreate;
    Callback<const MatchmakeResult&> _onReadyToConnect;
    Matchmaking::OnError _onMatchmakeError;
    Callback<> _onNoPlaceToCreateError;
};

} // namespace tarnwick
