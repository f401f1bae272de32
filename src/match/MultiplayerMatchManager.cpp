#include "match/MultiplayerMatchManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/CommandLineArgumentParser.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "match/MultiplayerDamageManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPoint.h"
#include "match/hub/MatchLevels.h"
#include "match/hub/MatchServer.h"
#include "modes/MatchLeader.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/LevelStreamingEvents.h"
#include "net/schema/SchemaTypes.h"
#include "online/MultiplayerLoginManager.h"
#include "presentation/arena/ArenaArrowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/menus/EscMenu.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/upgrades/UpgradeUI.h"

namespace tarnwick
{

MultiplayerMatchManager::MultiplayerMatchManager()
    : _levels(std::make_unique<MatchLevels>(*this)), _server(std::make_unique<MatchServer>(*this))
{
}

MultiplayerMatchManager::~MultiplayerMatchManager() = default;

void MultiplayerMatchManager::Describe(TypeOf<MultiplayerMatchManager>& type)
{
    using T = MultiplayerMatchManager;
    type.Field("MaxTimeToSelectUpgrades", &T::MaxTimeToSelectUpgrades).AtLeast(0);
    type.Field("TimeToWaitBeforeShowingUpgradeUI", &T::TimeToWaitBeforeShowingUpgradeUI).AtLeast(0);
}

void MultiplayerMatchManager::OnStarted()
{
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayerStartedSelectingUpgradesInMultiplayer,
                            Callback<std::string>(*this, [this](const std::string& playFabID)
                                                  { onPlayerStartedSelectingUpgrades(playFabID); }));
    events.AddEventListener(
        GlobalEvents::PlayerDisconnected,
        Callback<std::string>(*this, [this](const std::string& playFabID) { onPlayerDisconnected(playFabID); }));
    events.AddEventListener(GlobalEvents::LevelCleanupStarted, Callback<>(*this,
                                                                          [this]
                                                                          {
                                                                              _armorEventsWaitingForEntity.clear();
                                                                              _weldsWaitingForEntity.clear();
                                                                          }));
}

void MultiplayerMatchManager::OnFrame()
{
    std::erase_if(_armorEventsWaitingForEntity,
                  [this](const Hold<ArmorAppliedEvent>& event) { return tryApplyArmor(*event); });
    std::erase_if(_weldsWaitingForEntity, [this](const Hold<ArmorWeldedEvent>& event) { return tryWeldArmor(*event); });
    _server->OnFrame();
}

// --- The session ---

bool MultiplayerMatchManager::IsServerConnectionAvailableForSendingClientEvents()
{
    const Session& session = TheSession();
    const SceneTransitionManager* scenes = SceneTransitionManager::Instance();
    return session.IsClient() && session.IsConnected() && session.ServerConnection() && scenes &&
           !scenes->IsDisconnecting();
}

void MultiplayerMatchManager::OnClientStartedConnecting()
{
    if (ArenaArrowManager* arrows = ArenaArrowManager::Instance())
        arrows->RefreshArrowVisibility();
}

void MultiplayerMatchManager::OnMultiplayerGameServerStarted()
{
    _gameModeString = CommandLineArgumentParser::GetCommandLineArgWithEquals("game_mode");
    _server->Listen();
}

void MultiplayerMatchManager::OnSessionBegins() { RegisterTokens(TheSession().Tokens); }

void MultiplayerMatchManager::OnSessionStarted()
{
    SceneTransitionManager::History().HasLoadedSceneWithTavrin = true;
    if (GameVersionManager::IsMultiplayerServerBuild())
        Start(_levels->EnsureLevelDataLoadedThenPickLevel());
}

void MultiplayerMatchManager::OnSessionStartFailed(const std::string& reason)
{
    if (!GameVersionManager::IsMultiplayerServerBuild())
        return;
    TheLog().Warning("Cannot start the match server: " + reason);
    MatchServer::Settings().ExitCode = 1;
    App::Current().Quit();
}

void MultiplayerMatchManager::OnShutdownBegins(Shutdown& shutdown)
{
    TheLog().Message(Format("TavrinShutdownBegin - new one! {0}", shutdown.Reason));
    if (GameVersionManager::IsMultiplayerServerBuild())
    {
        _server->OnShutdown();
        shutdown.WhenDone(
            []
            {
                TheLog().Message("The session has ended, so the server exits.");
                App::Current().Quit();
            });
    }
    const ErrorManager* errors = ErrorManager::Instance();
    if (!TheSession().IsClient() || (errors && errors->HasCrashed()))
        return;
    _hasClientDisconnected = true;
    GameUIRoot* panels = GameUIRoot::Instance();
    if (!panels)
        return;
    panels->EscMenu->Hide();
    panels->Multiplayer1v1UI->Self().SetActive(false);
    TheLog().Message("TavrinShutdownBegin! + showing disconnected screen");
    panels->ServerDisconnectedScreen->Show();
}

void MultiplayerMatchManager::OnJoinRequested(JoinRequest& request)
{
    if (GameVersionManager::IsMultiplayerServerBuild())
        _server->OnJoinRequested(request);
}

void MultiplayerMatchManager::OnConnected(Connection& connection)
{
    if (GameVersionManager::IsMultiplayerServerBuild())
        _server->OnConnected(connection);
}

void MultiplayerMatchManager::OnDisconnected(Connection& connection)
{
    TheLog().Message("Disconnected!");
    if (TheSession().IsServer())
        _server->OnDisconnected(connection);
}

// --- Progress of the match ---

bool MultiplayerMatchManager::IsMatchStarted() const
{
    if (!GameModeManager::IsMultiplayer())
        throw std::logic_error("IsMatchStarted called, but current game mode not supported");
    const MatchLeader* leader = MatchLeader::Instance();
    return leader && leader->IsMatchStarted();
}

bool MultiplayerMatchManager::IsMatchOver() const
{
    if (!GameModeManager::IsMultiplayer())
        throw std::logic_error("IsMatchOver called, but current game mode not supported");
    const MatchLeader* leader = MatchLeader::Instance();
    return leader && leader->IsMatchOver();
}

bool MultiplayerMatchManager::IsPlayerStillInMatch(const PlayerInfoState& playerInfoState) const
{
    const MatchLeader* leader = MatchLeader::Instance();
    return !leader || leader->IsPlayerStillInMatch(playerInfoState);
}

// --- What a client sends after loading a level ---

void MultiplayerMatchManager::trySendClientLoadedLevelEventAndStartCombat()
{
    if (!TheSession().IsClient())
        return;
    ClientLoadedLevelEvent::Post(GlobalTargets::OnlyServer);
    MultiplayerDamageManager::Instance()->ExpectEarlierDamage();
    if (!_hasSentClientCharacterCustomizationEventToServer && !_customization.IsRunning())
        _customization = Start(waitThenSendClientCustomizationEvent());
    GameFlowManager& game = *GameFlowManager::Instance();
    if (!game.HasRoundStarted() && !GameModeManager::IsCoop())
        game.StartCombat();
}

void MultiplayerMatchManager::SendClientCharacterCustomizationEvent()
{
    if (!IsServerConnectionAvailableForSendingClientEvents())
        return;
    const SettingsManager& settings = *SettingsManager::Instance();
    _hasSentClientCharacterCustomizationEventToServer = true;
    ClientCustomizeCharacterEvent::Post(
        GlobalTargets::OnlyServer, settings.GetEmoteVoiceID(), settings.GetEmotePitchAdjustment(),
        settings.GetMultiplayerCharacterModelIndex(),
        MultiplayerCharacterCustomizationManager::Instance()->GetMultiplayerFavColorIndex());
}

Routine MultiplayerMatchManager::waitThenSendClientCustomizationEvent()
{
    constexpr int mostRepetitions = 5;
    co_await Seconds(0.5);
    SendClientCharacterCustomizationEvent();
    for (int i = 0; i < mostRepetitions; ++i)
    {
        co_await Seconds(2);
        if (!MultiplayerPlayerInfoManager::Instance()->HasLocalPlayerReceivedCustomizationEvent())
            SendClientCharacterCustomizationEvent();
    }
}

// --- Choosing upgrades ---

void MultiplayerMatchManager::onPlayerStartedSelectingUpgrades(const std::string& playFabID)
{
    if (TheSession().IsClient() && playFabID == MultiplayerLoginManager::Instance()->GetLocalPlayFabID())
        Start(waitThenShowUpgradeUI());
}

Routine MultiplayerMatchManager::waitThenShowUpgradeUI()
{
    co_await Seconds(TimeToWaitBeforeShowingUpgradeUI);
    co_await Until(
        []
        {
            const FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
            return robot && robot->IsInitialized();
        });
    if (UpgradeUI* screen = UpgradeUI::OfScene(); screen && !IsMatchOver())
        screen->Show({.IsMultiplayerSelection = true});
}

void MultiplayerMatchManager::SetHasSelectedUpgradesAndCloseSpawnPoint(const std::string& playFabID)
{
    MultiplayerPlayerInfoManager::Instance()->SetUpgradesSelected(playFabID);
    const MatchLeader* leader = MatchLeader::Instance();
    if (!leader || !leader->HoldsPlayersAtSpawnPoints())
        SpawnAllReadyPlayersWaitingAtSpawnPoints();
}

// --- Spawn stations ---

namespace
{
bool isSomebodyIn(const MultiplayerSpawnPoint* station)
{
    constexpr float room = 4;
    return std::ranges::any_of(CharacterTracker::Instance()->GetAllLivingCharacters(), [&](const Ref<Character>& robot)
                               { return robot && Distance(robot->Position(), station->Position()) < room; });
}
} // namespace

MultiplayerSpawnPoint* MultiplayerMatchManager::GetFreeSpawnPointForTeam(int teamIndex) const
{
    std::vector<MultiplayerSpawnPoint*> free = MultiplayerSpawnPoint::multiplayerSpawnPoints();
    std::erase_if(free,
                  [&](const MultiplayerSpawnPoint* station) { return !station->CanSpawnPlayerWithTeam(teamIndex); });
    std::vector<MultiplayerSpawnPoint*> empty = free;
    std::erase_if(empty, isSomebodyIn);
    if (!empty.empty())
        free = empty;
    return free.empty() ? nullptr : Chance().Pick(free);
}

MultiplayerSpawnPoint* MultiplayerMatchManager::GetSpawnPointCurrentlySpawningTeam(int teamIndex) const
{
    for (MultiplayerSpawnPoint* station : MultiplayerSpawnPoint::multiplayerSpawnPoints())
        if (station->IsCurrentlySpawningTeamIndex(teamIndex))
            return station;
    return nullptr;
}

MultiplayerSpawnPoint* MultiplayerMatchManager::GetSpawnPointClosestTo(const Vector3& position) const
{
    const std::vector<MultiplayerSpawnPoint*>& stations = MultiplayerSpawnPoint::multiplayerSpawnPoints();
    const auto closest = std::ranges::min_element(stations, {},
                                                  [&](const MultiplayerSpawnPoint* station)
                                                  { return SquaredDistance(station->Position(), position); });
    return closest == stations.end() ? nullptr : *closest;
}

void MultiplayerMatchManager::CloseSpawnPointForPlayer(FirstPersonMover& player)
{
    MultiplayerSpawnPoint* station = GetSpawnPointClosestTo(player.Position());
    if (!station || station->IsDetached())
        return;
    station->State()->IsShowingUpgradeScreen = false;
    station->WaitThenDisableAntiSpawnCampSphere();
}

void MultiplayerMatchManager::SpawnAllReadyPlayersWaitingAtSpawnPoints()
{
    const std::vector<Ref<Character>> robots = CharacterTracker::Instance()->GetAllLivingCharacters();
    for (const Ref<Character>& each : robots)
    {
        FirstPersonMover* robot = each ? each->As<FirstPersonMover>() : nullptr;
        if (!robot || robot->IsDetached() || robot->IsAIControlled() || !robot->GetState()->IsWaitingForConstruction ||
            !MultiplayerPlayerInfoManager::Instance()->HasConfirmedUpgrades(robot->GetPlayFabID()))
            continue;
        CloseSpawnPointForPlayer(*robot);
        robot->GetState()->IsWaitingForConstruction = false;
    }
}

void MultiplayerMatchManager::onPlayerDisconnected(const std::string& playFabID)
{
    const int team = MultiplayerPlayerInfoManager::Instance()->GetTeamIndex(playFabID);
    if (!TheSession().IsServer() || team == -1)
        return;
    if (MultiplayerSpawnPoint* station = GetSpawnPointCurrentlySpawningTeam(team))
    {
        station->CloseScreenDueToDisconnectServer();
        station->DisableSpawnCampSphereServer();
    }
}

// --- Levels ---

void MultiplayerMatchManager::OnLevelStateCreated(MultiplayerLevelState& multiplayerLevelState)
{
    _levels->OnLevelStateCreated(multiplayerLevelState);
}
void MultiplayerMatchManager::SwitchToRandomLevel(LevelTags includeTags, LevelTags excludeTags)
{
    _levels->SwitchToRandomLevel(includeTags, excludeTags);
}
void MultiplayerMatchManager::StartOver()
{
    MultiplayerPlayerInfoManager::Instance()->LeaveOutThoseWhoAreGone();
    Start(_levels->EnsureLevelDataLoadedThenPickLevel());
}
bool MultiplayerMatchManager::HasLoadedCurrentLevel() const { return _levels->HasLoadedCurrentLevel(); }
bool MultiplayerMatchManager::IsLoadingLevel() const { return _levels->IsLoading(); }

} // namespace tarnwick
