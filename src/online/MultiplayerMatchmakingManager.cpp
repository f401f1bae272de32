#include "online/MultiplayerMatchmakingManager.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/settings/SettingsManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/base/Text.h"
#include "engine/session/EnetTransport.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/MatchEvents.h"
#include "online/GameModeExtensions.h"
#include "online/KnownCodes.h"
#include "online/MultiplayerLoginManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "online/matchmaking/QuickJoinMatchFinder.h"
#include "online/matchmaking/RegionPinger.h"
#include "ui/AnalyticsManager.h"
#include "ui/GameUIRoot.h"
#include "ui/online/MultiplayerInviteCodeUI.h"

namespace tarnwick
{

using Step = MultiplayerConnectionState;

namespace
{
std::string argument(const char* name)
{
    const auto& arguments = App::Current().Settings.Arguments;
    const auto found = arguments.find(name);
    return found == arguments.end() ? "" : found->second;
}

/// Host names would have to be looked up, which would block the game.
bool isNumericAddress(const std::string& address)
{
    const std::vector<std::string> parts = Split(address.substr(0, address.find(':')), '.');
    return parts.size() == 4 && std::ranges::all_of(parts,
                                                    [](const std::string& part)
                                                    {
                                                        const std::optional<int> number = ToInt(part);
                                                        return number && *number >= 0 && *number < 256;
                                                    });
}
} // namespace

void GameModeMaxPlayerCount::Describe(TypeOf<GameModeMaxPlayerCount>& type)
{
    type.Field("GameMode", &GameModeMaxPlayerCount::GameMode);
    type.Field("MaxPlayers", &GameModeMaxPlayerCount::MaxPlayers);
}

void MultiplayerMatchmakingManager::Describe(TypeOf<MultiplayerMatchmakingManager>& type)
{
    using T = MultiplayerMatchmakingManager;
    type.Field("MaxPlayersPerGameMode", &T::MaxPlayersPerGameMode);
    type.Field("MinTimeToWaitAfterDisconnects", &T::MinTimeToWaitAfterDisconnects).AtLeast(0);
    type.Field("MaxWaitTimeToConsiderTimedOut", &T::MaxWaitTimeToConsiderTimedOut).AtLeast(0);
}

// --- The current game ---

bool MultiplayerMatchmakingManager::IsConnected()
{
    const MultiplayerMatchmakingManager* manager = Instance();
    return manager && manager->_connectionState == Step::Connected;
}

bool MultiplayerMatchmakingManager::isInMatchOf(std::initializer_list<GameRequestType> requests)
{
    const GameRequest* request = LastDuelRequest();
    return GameModeManager::IsMultiplayer() && request && std::ranges::count(requests, request->GameType) > 0;
}

bool MultiplayerMatchmakingManager::IsLocalPlayerHostOfCustomMatch() const
{
    if (!GameModeManager::IsMultiplayer())
        return false;
    const MultiplayerPlayerInfoState* own = MultiplayerPlayerInfoManager::Instance()->GetLocalPlayerInfoState();
    return own && !own->IsDetached() && own->State()->IsHost;
}

bool MultiplayerMatchmakingManager::IsLocalPlayerInCustomBattleRoyaleMatch() const
{
    return isInMatchOf({GameRequestType::BattleRoyaleInviteCodeCreate, GameRequestType::BattleRoyaleInviteCodeJoin});
}

bool MultiplayerMatchmakingManager::IsLocalPlayerInCustomCoopMatch() const
{
    return isInMatchOf({GameRequestType::CoopInviteCodeCreate, GameRequestType::CoopInviteCodeJoin});
}

bool MultiplayerMatchmakingManager::IsLocalPlayerInCustomCoopChallengeMatch() const
{
    return isInMatchOf({GameRequestType::CoopChallengeInviteCreate, GameRequestType::CoopChallengeInviteJoin});
}

int MultiplayerMatchmakingManager::GetMaxNumberOfPlayersForThisMode(GameRequestType gameType)
{
    return GameRequestTypeExtensions::GetMaxPlayers(gameType);
}

int MultiplayerMatchmakingManager::GetNumberOfPlayersWeCanInvite()
{
    if (GameModeManager::IsMultiplayerDuel())
        return 1;
    if (GameModeManager::IsBattleRoyale())
        return 14;
    return GameModeManager::IsEndlessCoop() ? 4 : GameModeManager::IsCoopChallenge() ? 2 : 0;
}

GameRequestType MultiplayerMatchmakingManager::MakeJoinGameRequestFromCreate(GameRequestType gameRequestType)
{
    if (GameRequestTypeExtensions::IsCreatingMatch(gameRequestType))
        return static_cast<GameRequestType>(static_cast<int>(gameRequestType) - 1);
    TheLog().Message(Format("[MakeJoinGameRequestFromCreate] Game is not Create type {0}", EnumName(gameRequestType)));
    return gameRequestType;
}

int MultiplayerMatchmakingManager::GetMaxPlayersForPublicGameMode(const std::string& gameModeString) const
{
    for (const GameModeMaxPlayerCount& each : MaxPlayersPerGameMode)
        if (GameModeExtensions::GetGameModeString(each.GameMode) == gameModeString)
            return each.MaxPlayers;
    return -1;
}

void MultiplayerMatchmakingManager::GetExclusivePlatformAsync(const Callback<Exclusivity>& answer)
{
    using Build = GameVersionManager;
    SettingsManager::Instance()->GetMultiplayerCrossNetworkPlayEnabled(
        [&](CrossNetworkEnabledState state)
        {
            answer(state == CrossNetworkEnabledState::Enabled      ? Exclusivity::CrossNetwork
                   : Build::IsXboxOneBuild()                       ? Exclusivity::XboxOnly
                   : Build::IsPS4Build()                           ? Exclusivity::PS4Only
                   : Build::IsSwitchBuild()                        ? Exclusivity::SwitchOnly
                   : Build::IsSteamBuild() || Build::IsItchBuild() ? Exclusivity::PcOnly
                                                                   : Exclusivity::CrossNetwork);
        });
}

// --- A search ---

void MultiplayerMatchmakingManager::endSearch()
{
    ++_search;
    _canTimeOut = false;
    _waits.Stop();
    if (const Ref<RegionPinger> pinger = std::exchange(_regionPinger, nullptr))
        pinger->Destroy();
    if (const Ref<Object> finder = std::exchange(_matchFinder, nullptr))
        finder->Destroy();
}

void MultiplayerMatchmakingManager::FindAndJoinMatch(const GameRequest& duelRequest)
{
    endSearch();
    _matchmakingStartTime = Time().RealNow();
    _currentGameRequest = duelRequest;
    GameFlowManager::Instance()->StartConnectingToMultiplayerGame(
        GameRequestTypeExtensions::GetGameMode(duelRequest.GameType));
    _waits = Start(waitThenConnectToMatchMaker());
}

Routine MultiplayerMatchmakingManager::waitThenConnectToMatchMaker()
{
    constexpr double mostSecondsForLevels = 180;
    _connectionErrorMessage.clear();
    const double begun = Time().RealNow();
    _canTimeOut = false; // the levels have a time limit of their own
    const bool isByHand = !ServerGivenByHand().empty();
    if (!isByHand && GameModeManager::IsBattleRoyale() && Backend::IsLoggedIn())
        PlayfabLevelDownloadManager::Instance()->FetchLevelsAgain();
    while (!isByHand && !PlayfabLevelDownloadManager::Instance()->HasDownloadedRequiredLevels())
    {
        _connectionState = Step::DownloadingRequiredLevels;
        co_await Seconds(0.1);
        if (Time().RealNow() - begun > mostSecondsForLevels)
        {
            showConnectionError(LocalizedStrings::ID_MATCH_ERROR_TIMEOUT, "Level download timeout");
            co_return;
        }
    }
    _matchmakingStartTime = Time().RealNow();
    _canTimeOut = true;
    _regionPings.clear();
    if (LastDisconnectTime() > 0.01)
    {
        _connectionState = Step::WaitingAfterLastGame;
        const double wait = MinTimeToWaitAfterDisconnects - (Time().Now - LastDisconnectTime());
        if (wait > 0)
            co_await Seconds(wait);
        else
            co_await EndOfFrame();
    }
    if (TheSession().IsRunning() && TheSession().IsConnected())
        co_return;
    if (isByHand)
        joinServerGivenByHand();
    else if (Backend::IsLoggedIn())
        startPlayFabMatchmaking();
    else
    {
        GlobalEventManager& events = *GlobalEventManager::Instance();
        // From the beginning, because only players who are logged in can fetch levels.
        events.AddEventListenerOnce(GlobalEvents::PlayfabLoginSuccess,
                                    heardInThisSearch<>([this] { _waits = Start(waitThenConnectToMatchMaker()); }));
        events.AddEventListenerOnce(
            GlobalEvents::PlayfabLoginFail,
            heardInThisSearch<>(
                [this]
                { showConnectionError(LocalizedStrings::ID_CONNECTION_ERROR_NO_CONNECTION, "Playfab Login Fail"); }));
        // The login at startup may have failed before there was a listener.
        MultiplayerLoginManager::Instance()->AuthorizeWithPlayfab(false);
    }
}

float MultiplayerMatchmakingManager::GetTimeSinceStartMatchmaking() const
{
    return static_cast<float>(Time().RealNow() - _matchmakingStartTime);
}

void MultiplayerMatchmakingManager::OnFrame()
{
    if (hasCompletedMatchmaking() || hasConnectionError() || !_canTimeOut ||
        GetTimeSinceStartMatchmaking() <= MaxWaitTimeToConsiderTimedOut)
        return;
    showConnectionError(LocalizedStrings::ID_CONECTION_TIMEOUT());
}

void MultiplayerMatchmakingManager::showConnectionError(const std::string& errorMessage, const std::string& extraData,
                                                        const std::string& additionalErrorInfo)
{
    // This comes first, because it says how long the search took.
    writePlayerEvent("matchmaking_error", {{"Message", Node::Of(errorMessage)}, {"ExtraData", Node::Of(extraData)}});
    endSearch();
    _connectionState = Step::ConnectionError;
    _connectionErrorMessage = LocalizationManager::Instance()->GetTranslatedString(errorMessage);
    if (!Trim(additionalErrorInfo).empty())
        _connectionErrorMessage += " " + additionalErrorInfo;
    TheLog().Message(errorMessage + " - " + extraData);
    AnalyticsManager::Instance()->LogNonCrashingError(errorMessage, extraData);
}

void MultiplayerMatchmakingManager::CancelQuickJoinMatch()
{
    endSearch();
    _connectionState = Step::None;
    for (QuickJoinMatchFinder* finder : App::Current().World.All<QuickJoinMatchFinder>())
        finder->SetMatchmakingCancelled();
}

// --- Connecting to the server ---

void MultiplayerMatchmakingManager::onMatchmakeResult(const MatchmakeResult& result)
{
    const GameRequest& request = _currentGameRequest;
    _connectionState = Step::Connecting;
    TheLog().Message("A server in " + EnumName(result.RegionOfServer()) + " has accepted us");
    writePlayerEvent("connecting_to_server", {{"lobbyID", Node::Of(result.LobbyID)}});
    kept().LastRequest = request;

    auto token = std::make_shared<ConnectProtocolToken>();
    token->MatchMakingTicket = result.Ticket;
    token->GameRequestType = request.GameType;
    if (request.GameType == GameRequestType::CoopChallengeInviteCreate && !request.ChallengeIDsToInclude.empty())
        token->ChallengeID = request.ChallengeIDsToInclude.front();
    GetExclusivePlatformAsync([&](Exclusivity exclusivity) { token->Exclusivity = exclusivity; });
    if (result.LobbyID.empty() || result.Ticket.empty())
        return showConnectionError(LocalizedStrings::ID_INVALID_SERVER_IP, result.LobbyID);
    connectToTavrin(result.LobbyID, std::move(token));
}

void MultiplayerMatchmakingManager::connectToTavrin(const std::string& connectString,
                                                    std::shared_ptr<ConnectProtocolToken> connectToken)
{
    _awaited = {connectString, std::move(connectToken)};
    askForServer();
}

/// A server that has just been started needs some time before it accepts clients, so this asks until it has an address.
void MultiplayerMatchmakingManager::askForServer()
{
    Matchmaking::GetServerAddress(
        _awaited->SessionID,
        heardInThisSearch<const std::string&>(
            [this](const std::string& address)
            {
                _awaited->UnknownSince.reset();
                if (address.empty())
                    return askForServerAgain();
                startClient(isNumericAddress(address) ? address : "");
            }),
        heardInThisSearch<const BackendAnswer&>([this](const BackendAnswer& error) { onServerNotFound(error); }));
}

void MultiplayerMatchmakingManager::askForServerAgain()
{
    constexpr double betweenQuestions = 1;
    const auto askAgain = heardInThisSearch<>([this] { askForServer(); });
    After(betweenQuestions, [askAgain] { askAgain(); });
}

void MultiplayerMatchmakingManager::onServerNotFound(const BackendAnswer& error)
{
    // After a restart, the backend knows no games until their servers report to it again, which they do every 5
    // seconds.
    constexpr double patience = 10;
    std::optional<double>& since = _awaited->UnknownSince;
    if (error.ErrorName != "GameNotFound")
        since.reset(); // the backend itself cannot be reached
    else if (!since)
        since = Time().RealNow();
    else if (Time().RealNow() - *since > patience)
        return showConnectionError(LocalizedStrings::ID_MATCH_ERROR_SERVER_GONE, error.ErrorText());
    askForServerAgain();
}

void MultiplayerMatchmakingManager::startClient(const std::string& address)
{
    try
    {
        if (address.empty())
            throw std::invalid_argument("The server has no address");
        TheSession().StartClient(EnetTransport::Client({address}));
    }
    catch (const std::exception& error)
    {
        ErrorManager::Instance()->LogExceptionWithoutPausingGame(error, "ServerHostname: " + address);
        showConnectionError(LocalizedStrings::ID_INVALID_SERVER_IP, _awaited ? _awaited->SessionID : "");
    }
}

void MultiplayerMatchmakingManager::OnSessionStartFailed(const std::string& reason)
{
    if (_connectionState == Step::Connecting)
        showConnectionError(LocalizedStrings::ID_INVALID_SERVER_IP, reason);
}

void MultiplayerMatchmakingManager::OnSessionListUpdated()
{
    if (hasConnectionError())
        _awaited.reset();
    if (!_awaited)
        return;
    for (const Session::Offer& offer : TheSession().Offers())
        if (_awaited->SessionID.empty() || offer.HostName == _awaited->SessionID)
            return TheSession().Join(offer.Id, std::exchange(_awaited, std::nullopt)->Token);
}

void MultiplayerMatchmakingManager::OnConnected(Connection&)
{
    if (!TheSession().IsClient())
        return;
    _connectionState = Step::Connected;
    writePlayerEvent("connected_to_server");
    AnalyticsManager::Instance()->LogSuccessfulConnectionEvent("SuccessfulConnection", "Direct",
                                                               GetTimeSinceStartMatchmaking());
}

void MultiplayerMatchmakingManager::OnShutdownBegins(Shutdown&)
{
    endSearch();
    kept().LastDisconnectTime = Time().Now;
    _connectionState = Step::None;
}

void MultiplayerMatchmakingManager::OnEvent(MatchInstance& event)
{
    const SceneTransitionManager* scenes = SceneTransitionManager::Instance();
    if (!TheSession().IsClient() || (scenes && scenes->IsDisconnecting()))
        return;
    _lastInviteCode = event.MatchID;
    const auto request = event.GameRequest.As<GameRequestType>();
    if (Trim(_lastInviteCode).empty() || !GameRequestTypeExtensions::IsCreatingMatch(request))
        return;
    KnownCodes::For(MakeJoinGameRequestFromCreate(request)) = _lastInviteCode;
    if (!event.ShowWithCode)
        return;
    const bool showSettings = request != GameRequestType::BattleRoyaleInviteCodeCreate ||
                              !WorkshopLevelManager::Instance()->IsPlaytestActive();
    GameUIRoot::Instance()->MultiplayerInviteCodeUI->ShowWithCode(_lastInviteCode, showSettings);
}

// --- A server set by "--server" ---

std::string MultiplayerMatchmakingManager::ServerGivenByHand() { return argument("server"); }

std::optional<GameRequestType> MultiplayerMatchmakingManager::TakeFirstRequestGivenByHand()
{
    if (ServerGivenByHand().empty() || std::exchange(kept().HasBegunByHand, true))
        return {};
    GameRequestType request = GameRequestType::RandomDuel;
    EnumValue(argument("request"), request);
    return request;
}

/// Such a server accepts everyone, under the name that they send.
void MultiplayerMatchmakingManager::joinServerGivenByHand()
{
    MultiplayerLoginManager& login = *MultiplayerLoginManager::Instance();
    if (login.GetLocalPlayFabID().empty())
        login.OnLoggedIn(Backend::PlayerName());
    auto token = std::make_shared<ConnectProtocolToken>();
    token->MatchMakingTicket = login.GetLocalPlayFabID();
    token->GameRequestType = _currentGameRequest.GameType;
    _connectionState = Step::Connecting;
    kept().LastRequest = _currentGameRequest;
    _awaited = {"", std::move(token)};
    startClient(ServerGivenByHand());
}

} // namespace tarnwick
