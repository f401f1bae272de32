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

/// Looks for a game in one region after the other, the nearest first, and has a server started where there is none. Who
/// wants a private game gets a new server at once. Each serves one search.
class ExpandingMatchFinder : public Component
{
public:
    /// Seconds between a region without a game and the next question.
    static constexpr double DelayBetweenAPIRequests = 2.55;
    /// Milliseconds; regions as far as that are not tried.
    static constexpr int MaxPingTime = 150;

    /// `regionPings` come nearest first. Without a region to create in, `onNoPlaceToCreateError` may follow.
    void FindMatch(const ExpandingMatchFindConfig& config, const std::vector<RegionPing>& regionPings,
                   std::optional<BackendRegion> closestToCreateIn, Callback<const MatchmakeResult&> onReadyToConnect,
                   Matchmaking::OnError onMatchmakeError, Callback<> onNoPlaceToCreateError);

private:
    void TryNextRegionOrCreateMatch();
    void onRegionCheckComplete(const MatchmakeResult& result);
    Routine tryNextRegionOrCreateMatchAfterDelay();
    void forceCreateNewMatchClosestRegion();
    MatchmakeRequest requestIn(BackendRegion region, bool startsNew) const;
    /// Players who have blocked one another are kept apart.
    void addBlockedUserFilter();

    ExpandingMatchFindConfig _config;
    std::deque<BackendRegion> _regionsLeftToTry;
    std::optional<BackendRegion> _closestRegionAbleToCreate;
    Callback<const MatchmakeResult&> _onReadyToConnect;
    Matchmaking::OnError _onMatchmakeError;
    Callback<> _onNoPlaceToCreateError;
};

} // namespace tarnwick
