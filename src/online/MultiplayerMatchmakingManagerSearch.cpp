#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/settings/SettingsManager.h"
#include "engine/session/Session.h"
#include "online/GameModeExtensions.h"
#include "online/KnownCodes.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/matchmaking/ExpandingMatchFinder.h"
#include "online/matchmaking/QuickJoinMatchFinder.h"
#include "online/matchmaking/RegionPinger.h"
#include "twitch/VersionNumberManager.h"
#include "ui/AnalyticsManager.h"

namespace tarnwick
{

// The matchmaking manager's requests to the backend.

namespace
{
std::string versionOfServers() { return VersionNumberManager::Instance()->GetVersionStringForServerConnect(); }

BackendAnswer refusal(BackendError error, std::string message)
{
    return {.Error = error, .ErrorName = EnumName(error), .ErrorMessage = std::move(message)};
}
} // namespace

void MultiplayerMatchmakingManager::writePlayerEvent(const std::string& eventName,
                                                     std::initializer_list<Node::Member> body) const
{
    Node fields = Backend::Fields(body);
    fields.Add("TimeSinceStart", Node::OfFloat(GetTimeSinceStartMatchmaking()));
    Matchmaking::WritePlayerEvent(eventName, std::move(fields));
}

void MultiplayerMatchmakingManager::startPlayFabMatchmaking()
{
    if (TheSession().IsServer())
        return;
    const std::string joined =
        GameRequestTypeExtensions::GetGameModeStringFromGameRequest(_currentGameRequest, GameRequestCategory::CodeJoin);
    if (joined.empty())
        return pingRegionsThen([this] { startExpandingMatchFinder(); }, [] {});
    _connectionState = MultiplayerConnectionState::SendingMatchMakingRequest;
    Matchmaking::Matchmake(
        {.BuildVersion = versionOfServers(),
         .GameMode = joined,
         .LobbyId = _currentGameRequest.LobbyID,
         .TagFilter = getTagsFilter()},
        heardInThisSearch<const MatchmakeResult&>(
            [this](const MatchmakeResult& result)
            {
                if (result.IsComplete())
                    onMatchmakeResult(result);
                else
                    showConnectionError(LocalizedStrings::ID_CONNECTION_ERROR_NO_SLOTS_AVAILABLE, result.Status);
            }),
        heardInThisSearch<const BackendAnswer&>([this](const BackendAnswer& error) { onMatchmakeError(error); }));
}

TagFilter MultiplayerMatchmakingManager::getTagsFilter() const
{
    const GameRequest& request = _currentGameRequest;
    TagFilter filter{.Excludes = {TagFilter::GetExludeTagsDictionary_DontJoinGamesInProgress()}};
    const auto addChallenges = [](TagFilter::Tags& to, const std::vector<std::string>& ids)
    {
        for (const std::string& id : ids)
            to.emplace_back("ChallengeID", id);
    };
    addChallenges(filter.Excludes, request.ChallengeIDsToExclude);
    if (GameRequestTypeExtensions::IsCreatingMatch(request.GameType))
    {
        filter.Includes.push_back(TagFilter::GetFakeIncludeDictionary());
        addChallenges(filter.Excludes, request.ChallengeIDsToInclude);
    }
    addChallenges(filter.Includes, request.ChallengeIDsToInclude);
    return filter;
}

void MultiplayerMatchmakingManager::onMatchmakeError(const BackendAnswer& error)
{
    const auto says = [&](const char* words) { return error.ErrorMessage.find(words) != std::string::npos; };
    if (says("There are no free"))
        showConnectionError(LocalizedStrings::ID_MATCH_ERROR_GAMES_FULL, error.ErrorText());
    else if (says("There are no servers in the region"))
        showConnectionError(LocalizedStrings::ID_MATCH_ERROR_NO_SERVERS_IN_REGION, error.ErrorText());
    else if (says("Game mode not found"))
        showConnectionError(LocalizedStrings::ID_MATCH_ERROR_INCOMPATIBLE_VERSON(), error.ErrorText());
    else
        showConnectionError(LocalizedStrings::ID_MATCH_ERROR_MATCHMAKING, error.ErrorText(), error.ErrorName);
}

// --- Regions ---

void MultiplayerMatchmakingManager::pingRegionsThen(const std::function<void()>& regionPingsReadyCallback,
                                                    const std::function<void()>& onFailed)
{
    _connectionState = MultiplayerConnectionState::PingingRegions;
    writePlayerEvent("starting_matchmake_request");
    _regionPings.clear();
    if (const PreferredRegion preferred = SettingsManager::Instance()->GetPreferredRegion();
        preferred != PreferredRegion::Auto)
    {
        _regionPings.push_back({.PingTime = -1,
                                .Region = PreferredRegionUtils::RegionForPreferredRegion(preferred),
                                .IsOverride = true,
                                .IsConfiguredToBeAvailable = true,
                                .HasNewGameSlotCurrentlyAvailable = true});
        return regionPingsReadyCallback();
    }
    Matchmaking::GetGameServerRegions(versionOfServers(),
                                      heardInThisSearch<const std::vector<GameServerRegion>&>(
                                          [=, this](const std::vector<GameServerRegion>& regions)
                                          { measureRegions(regions, regionPingsReadyCallback, onFailed); }),
                                      heardInThisSearch<const BackendAnswer&>(
                                          [this, regionPingsReadyCallback](const BackendAnswer& error)
                                          {
                                              showConnectionError(LocalizedStrings::ID_MATCH_ERROR_REGIONS_REQUEST,
                                                                  error.ErrorText());
                                              _regionPings.clear();
                                              regionPingsReadyCallback(); // it reports missing pings itself
                                          }));
}

void MultiplayerMatchmakingManager::measureRegions(const std::vector<GameServerRegion>& regions,
                                                   const std::function<void()>& whenDone,
                                                   const std::function<void()>& onFailed)
{
    _regionPinger = Self().Add<RegionPinger>();
    const auto finish = [this]
    {
        if (const Ref<RegionPinger> pinger = std::exchange(_regionPinger, nullptr))
            pinger->Destroy();
    };
    _regionPinger->GetRegionPings(regions, _regionPings,
                                  heardInThisSearch<>(
                                      [finish, whenDone]
                                      {
                                          finish();
                                          whenDone();
                                      }),
                                  heardInThisSearch<const std::string&>(
                                      [this, onFailed](const std::string& errorID)
                                      {
                                          showConnectionError(errorID);
                                          onFailed();
                                      }));
}

// --- A random game, or a new one ---

void MultiplayerMatchmakingManager::startExpandingMatchFinder()
{
    if (_regionPings.empty())
        return showConnectionError(LocalizedStrings::ID_MATCH_ERROR_PING_REGIONS);
    _connectionState = MultiplayerConnectionState::SendingMatchMakingRequest;
    if (_regionPings.size() > 1)
    {
        Node body = Node::MakeRecord();
        for (const RegionPing& ping : _regionPings)
        {
            const std::string region = EnumName(ping.Region);
            body.Add(region, Node::Of(static_cast<int64_t>(ping.PingTime)));
            body.Add(region + "Availability", Node::Of(ping.IsConfiguredToBeAvailable));
        }
        body.Add("TimeSinceStart", Node::OfFloat(GetTimeSinceStartMatchmaking()));
        Matchmaking::WritePlayerEvent("region_pings_completed", std::move(body));
    }
    std::vector<RegionPing> available = _regionPings;
    std::erase_if(available, [](const RegionPing& ping) { return !ping.IsConfiguredToBeAvailable; });
    if (available.empty())
        return showConnectionError(LocalizedStrings::ID_MATCH_ERROR_NO_REGIONS());

    const ExpandingMatchFindConfig config{.GameMode = GameRequestTypeExtensions::GetGameModeStringFromGameRequest(
                                              _currentGameRequest, GameRequestCategory::Any),
                                          .BuildVersion = versionOfServers(),
                                          .TagFilter = getTagsFilter(),
                                          .GameRequest = _currentGameRequest};
    auto createIn = std::ranges::find_if(available, &RegionPing::HasNewGameSlotCurrentlyAvailable);
    if (createIn == available.end())
    {
        AnalyticsManager::Instance()->LogNonCrashingError("NoRegionToStartIn", "Available to find regions: " +
                                                                                   std::to_string(available.size()));
        createIn = available.begin();
    }
    _matchFinder = App::Current().World.Create("MatchFinder");
    _matchFinder->Add<ExpandingMatchFinder>().FindMatch(
        config, available, createIn->Region,
        heardInThisSearch<const MatchmakeResult&>([this](const MatchmakeResult& result) { onMatchmakeResult(result); }),
        heardInThisSearch<const BackendAnswer&>([this](const BackendAnswer& error) { onMatchmakeError(error); }),
        heardInThisSearch<>([this] { showConnectionError(LocalizedStrings::ID_MATCH_ERROR_NEW_SERVER_STARTING); }));
}

// --- Called by menus ---

void MultiplayerMatchmakingManager::FindWithInviteCode(GameRequestType gameRequestType, const std::string& inviteCode,
                                                       Callback<const GameInfo&> onLookupComplete,
                                                       Matchmaking::OnError onLookupFailed)
{
    _lastInviteCode = inviteCode;
    const auto ask = [gameRequestType, inviteCode, onLookupFailed](TagFilter::Tags excludes,
                                                                   Callback<const std::vector<GameInfo>&> onAnswer)
    {
        Matchmaking::GetCurrentGames(
            versionOfServers(),
            GameRequestTypeExtensions::GetGameModeStringFromGameRequest(gameRequestType, GameRequestCategory::Any),
            {.Includes = {{"MatchID", inviteCode}}, .Excludes = std::move(excludes)}, std::move(onAnswer),
            onLookupFailed);
    };
    const auto explain = [onLookupFailed](const std::vector<GameInfo>& closedGames)
    {
        BackendAnswer answer = refusal(BackendError::Unknown, "No games with given criteria were found.");
        if (!closedGames.empty())
            answer.ErrorName = "SessionClosed"; // the friends have begun
        onLookupFailed(answer);
    };
    const auto lookUp = [gameRequestType, inviteCode, onLookupComplete, ask, explain]
    {
        ask({TagFilter::GetExludeTagsDictionary_DontJoinGamesInProgress()},
            [gameRequestType, inviteCode, onLookupComplete, ask, explain](const std::vector<GameInfo>& games)
            {
                if (games.empty())
                    return ask({}, explain);
                KnownCodes::For(gameRequestType) = inviteCode;
                onLookupComplete(games.front());
            });
    };
    if (Backend::IsLoggedIn())
        return lookUp();
    // One of the two listeners remains after the login. It must not react to a later one.
    const auto onLoginEnded = [this, isWaiting = std::make_shared<bool>(true)](const std::function<void()>& next)
    {
        return Callback<>(*this,
                          [isWaiting, next]
                          {
                              if (std::exchange(*isWaiting, false))
                                  next();
                          });
    };
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListenerOnce(GlobalEvents::PlayfabLoginSuccess, onLoginEnded(lookUp));
    events.AddEventListenerOnce(
        GlobalEvents::PlayfabLoginFail,
        onLoginEnded([onLookupFailed]
                     { onLookupFailed(refusal(BackendError::ConnectionError, "Playfab Login Fail")); }));
    MultiplayerLoginManager::Instance()->AuthorizeWithPlayfab(false);
}

void MultiplayerMatchmakingManager::FindAnyOpenGame(const std::vector<GameMode>& acceptableGameModes,
                                                    Callback<const GameInfo&> onLookupComplete,
                                                    Matchmaking::OnError onLookupFailed)
{
    endSearch();
    _matchmakingStartTime = Time().RealNow();
    pingRegionsThen([this, acceptableGameModes, onLookupComplete, onLookupFailed]
                    { startQuickJoin(acceptableGameModes, onLookupComplete, onLookupFailed); },
                    [onLookupFailed] { onLookupFailed(refusal(BackendError::ConnectionError, "")); });
}

void MultiplayerMatchmakingManager::startQuickJoin(const std::vector<GameMode>& acceptableGameModes,
                                                   const Callback<const GameInfo&>& onComplete,
                                                   const Matchmaking::OnError& onFailed)
{
    const bool hasAvailable = std::ranges::any_of(_regionPings, &RegionPing::IsConfiguredToBeAvailable);
    if (!hasAvailable)
    {
        showConnectionError(_regionPings.empty() ? LocalizedStrings::ID_MATCH_ERROR_PING_REGIONS
                                                 : LocalizedStrings::ID_MATCH_ERROR_NO_REGIONS());
        return onFailed(refusal(BackendError::ConnectionError, "PingError"));
    }
    _connectionState = MultiplayerConnectionState::SendingMatchMakingRequest;
    _matchFinder = App::Current().World.Create("QuickJoin");
    _matchFinder->Add<QuickJoinMatchFinder>().FindBestGame(acceptableGameModes, _regionPings, onComplete, onFailed);
}

} // namespace tarnwick
