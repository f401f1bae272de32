#include "online/matchmaking/ExpandingMatchFinder.h"
#include "online/GameModeExtensions.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/GameUIRoot.h"
#include "ui/online/BlockListSettingsUI.h"
#include "ui/online/MultiplayerConnectingScreen.h"

namespace tarnwick
{

void ExpandingMatchFinder::FindMatch(const ExpandingMatchFindConfig& config, const std::vector<RegionPing>& regionPings,
                                     std::optional<BackendRegion> closestToCreateIn,
                                     Callback<const MatchmakeResult&> onReadyToConnect,
                                     Matchmaking::OnError onMatchmakeError, Callback<> onNoPlaceToCreateError)
{
    _config = config;
    _closestRegionAbleToCreate = closestToCreateIn;
    for (const RegionPing& ping : regionPings)
        if (ping.PingTime < MaxPingTime)
            _regionsLeftToTry.push_back(ping.Region);
    _onReadyToConnect = std::move(onReadyToConnect);
    _onMatchmakeError = std::move(onMatchmakeError);
    _onNoPlaceToCreateError = std::move(onNoPlaceToCreateError);
    if (GameModeExtensions::IsBlockingEnabledForGameMode(config.GameMode))
        addBlockedUserFilter();
    if (GameRequestTypeExtensions::IsCreatingMatch(config.GameRequest.GameType))
        forceCreateNewMatchClosestRegion();
    else
        TryNextRegionOrCreateMatch();
}

void ExpandingMatchFinder::addBlockedUserFilter()
{
    const MultiplayerLoginManager& login = *MultiplayerLoginManager::Instance();
    TagFilter::Tags& excludes = _config.TagFilter.Excludes;
    excludes.emplace_back(login.GetLocalPlayFabID(), BlockListSettingsUI::BLOCKED_USER_TAG_VALUE);
    if (const BlockListData* blocked = login.GetLocalPlayerBlockList())
        for (const auto& entry : blocked->BlockList)
            excludes.emplace_back(entry.PlayfabId, BlockListSettingsUI::PARTICIPANT_TAG_VALUE);
}

MatchmakeRequest ExpandingMatchFinder::requestIn(BackendRegion region, bool startsNew) const
{
    GameUIRoot::Instance()->MultiplayerConnectingScreen->SetRegionBeingTried(region, startsNew);
    return {.BuildVersion = _config.BuildVersion,
            .GameMode = _config.GameMode,
            .Region = region,
            .StartNewIfNoneFound = startsNew,
            .TagFilter = _config.TagFilter};
}

void ExpandingMatchFinder::TryNextRegionOrCreateMatch()
{
    if (_regionsLeftToTry.empty())
        return forceCreateNewMatchClosestRegion();
    const BackendRegion region = _regionsLeftToTry.front();
    _regionsLeftToTry.pop_front();
    Matchmaking::Matchmake(requestIn(region, false),
                           Callback<const MatchmakeResult&>(this, &ExpandingMatchFinder::onRegionCheckComplete),
                           _onMatchmakeError);
}

void ExpandingMatchFinder::onRegionCheckComplete(const MatchmakeResult& result)
{
    if (result.IsComplete())
        _onReadyToConnect(result);
    else
        Start(tryNextRegionOrCreateMatchAfterDelay());
}

Routine ExpandingMatchFinder::tryNextRegionOrCreateMatchAfterDelay()
{
    co_await RealSeconds(DelayBetweenAPIRequests);
    TryNextRegionOrCreateMatch();
}

void ExpandingMatchFinder::forceCreateNewMatchClosestRegion()
{
    if (!_closestRegionAbleToCreate)
        return _onNoPlaceToCreateError();
    Matchmaking::WritePlayerEvent(
        "ForceCreatingMatch",
        Backend::Fields({{"timeSinceStart",
                          Node::OfFloat(MultiplayerMatchmakingManager::Instance()->GetTimeSinceStartMatchmaking())}}));
    Matchmaking::Matchmake(requestIn(*_closestRegionAbleToCreate, true), _onReadyToConnect, _onMatchmakeError);
}

} // namespace tarnwick
