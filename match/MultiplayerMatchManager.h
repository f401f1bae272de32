#pragma once
#include "engine/describe/TypeOf.h"
#include "flow/LevelTags.h"
#include "net/schema/GlobalEventListener.h"
#include "net/schema/OnlineModes.h"
#include "net/schema/PlayerEvents.h"
#include <optional>

namespace tarnwick
{

class ArmorAppliedEvent;
class FirstPersonMover;
class MatchLevels;
class MatchServer;
class MultiplayerLevelState;
class MultiplayerPlayerInfoState;
class MultiplayerSpawnPoint;
class PlayerInfoState;

/// Leads the peers of a match through it, and hands what they tell one another to whoever acts on it.
///
/// Clients follow; what a server decides is its MatchServer's, and what is played its MatchLevels'. Any client can send
/// an event to all others, where it seems to come from the server. So whoever obeys a client is a server, and finds out
/// by the connection who that is.
class MultiplayerMatchManager : public TavrinGlobalEventListenerSingleton<MultiplayerMatchManager>
{
public:
    /// Seconds that a duellist has for choosing upgrades.
    float MaxTimeToSelectUpgrades = 60;
    /// Seconds from his arrival at a station.
    float TimeToWaitBeforeShowingUpgradeUI = 1.6f;

    MultiplayerMatchManager();
    ~MultiplayerMatchManager() override;
    static void Describe(TypeOf<MultiplayerMatchManager>& type);

    // The session.
    /// Clients say nothing to a server that they are leaving, or have lost.
    static bool IsServerConnectionAvailableForSendingClientEvents();
    /// This client has lost its server.
    bool HasClientDisconnected() const { return _hasClientDisconnected; }
    void OnClientStartedConnecting();
    /// For a program that serves matches, when its scene has started: it lets players in, and chooses a level.
    void OnMultiplayerGameServerStarted();
    MatchServer& Server() const { return *_server; }

    // How far the match has come. The first two throw std::logic_error where there is no match.
    bool IsMatchStarted() const;
    bool IsMatchOver() const;
    bool IsPlayerStillInMatch(const PlayerInfoState& playerInfoState) const;
    // What kind of private game this server leads.
    bool IsGameModeDuelInvite() const { return _gameModeString == GameModeStrings::DuelInvite; }
    bool IsGameModeBattleRoyaleInvite() const { return _gameModeString == GameModeStrings::BattleRoyaleInvite; }
    bool IsGameModeCoopInvite() const { return _gameModeString == GameModeStrings::CoopInvite; }
    bool IsGameModeCoopChallengeInvite() const { return _gameModeString == GameModeStrings::CoopChallengeInvite; }
    /// By which matchmaking knows this server's game; empty elsewhere.
    const std::string& GetGameModeString() const { return _gameModeString; }
    void SetGameModeString(std::string gameModeString) { _gameModeString = std::move(gameModeString); }

    // Levels.
    void OnLevelStateCreated(MultiplayerLevelState& multiplayerLevelState);
    /// On the server: everybody goes to another one.
    void SwitchToRandomLevel(LevelTags includeTags, LevelTags excludeTags);
    /// On the server, for players who want another match: another level, and a new leader of its mode.
    void StartOver();
    /// This peer has.
    bool HasLoadedCurrentLevel() const;
    /// A client that has tells the server, and how its player wants to look.
    void trySendClientLoadedLevelEventAndStartCombat();
    void SendClientCharacterCustomizationEvent();

    // Stations. The first ones in their list count; each answer may be none.
    /// Rather one in which nobody stands.
    MultiplayerSpawnPoint* GetFreeSpawnPointForTeam(int teamIndex) const;
    MultiplayerSpawnPoint* GetSpawnPointCurrentlySpawningTeam(int teamIndex) const;
    MultiplayerSpawnPoint* GetSpawnPointClosestTo(const Vector3& position) const;
    // On the server.
    /// Those who have chosen their upgrades.
    void SpawnAllReadyPlayersWaitingAtSpawnPoints();
    void CloseSpawnPointForPlayer(FirstPersonMover& player);
    /// His time is up.
    void SetHasSelectedUpgradesAndCloseSpawnPoint(const std::string& playFabID);

    // Administrators.
    /// A client asks; the server decides whether he may. Elsewhere nothing is sent.
    void TryDispatchAdminCommand(BattleRoyaleAdminCommandType commandType)
    {
        BattleRoyaleAdminCommandEvent::Post(GlobalTargets::OnlyServer, commandType);
    }
    void DistpatchServerToClientAdminCommand(ServerToClientAdminCommandType commandType)
    {
        ServerToClientsAdminCommand::Post(GlobalTargets::AllClients, commandType);
    }

    void OnStarted() override;
    void OnFrame() override;
    void OnSessionBegins() override;
    void OnSessionStarted() override;
    void OnSessionStartFailed(const std::string& reason) override;
    void OnShutdownBegins(Shutdown& shutdown) override;
    void OnJoinRequested(JoinRequest& request) override;
    void OnConnected(Connection& connection) override;
    void OnDisconnected(Connection& connection) override;

    using GlobalEventListener::OnEvent;
    // From clients, to the server.
    void OnEvent(ClientCustomize1v1GameEvent& event) override;
    void OnEvent(ClientCustomizeCharacterEvent& event) override;
    void OnEvent(ClientCustomizeCoopGameEvent& event) override;
    void OnEvent(ClientEmoteEvent& event) override;
    void OnEvent(ClientGarbageInfoEvent& event) override;
    void OnEvent(ClientLoadedLevelEvent& event) override;
    void OnEvent(ClientPicksChallengeEvent& event) override;
    void OnEvent(ClientRequestsFinalZoneActivation& event) override;
    void OnEvent(ClientRequestsStartingLevelNowEvent& event) override;
    void OnEvent(ClientRequestsUpgradeBotRelease& event) override;
    void OnEvent(ClientSelectedUpgradeEvent& event) override;
    void OnEvent(UpgradeSelectionCompleteEvent& event) override;
    // From clients, to everybody.
    void OnEvent(ClientWantsToPlayAgainEvent& event) override;
    // From the server.
    void OnEvent(ArenaLiftArrivedEvent& event) override;
    void OnEvent(ArenaLiftStartedEvent& event) override;
    void OnEvent(ArmorAppliedEvent& event) override;
    void OnEvent(BlockSwordEvent& event) override;
    void OnEvent(CreateCoopSpawnVFXEvent& event) override;
    void OnEvent(DebugServerLogEvent& event) override;
    void OnEvent(DestructibleBlockDestroyedEvent& event) override;
    void OnEvent(ForcefieldRepulsionEvent& event) override;
    void OnEvent(HammerHitShieldEvent& event) override;
    void OnEvent(JumpPadEvent& event) override;
    void OnEvent(PlayCommentatorSpeechEvent& event) override;
    void OnEvent(ServerRequestsGarbageInfoEvent& event) override;
    void OnEvent(ServerToClientsAdminCommand& event) override;

private:
    Routine waitThenSendClientCustomizationEvent();
    Routine waitThenShowUpgradeUI();
    void onPlayerStartedSelectingUpgrades(const std::string& playFabID);
    void onPlayerDisconnected(const std::string& playFabID);
    /// False when it has to wait for its robot.
    bool tryApplyArmor(const ArmorAppliedEvent& event);
    /// The sender of a request to this server, or null; for one that only the host may make, null for the others too.
    MultiplayerPlayerInfoState* senderOf(const NetworkEvent& event) const;
    MultiplayerPlayerInfoState* hostBehind(const NetworkEvent& event) const;

    const std::unique_ptr<MatchLevels> _levels;
    const std::unique_ptr<MatchServer> _server;
    std::string _gameModeString;
    bool _hasAddedEventListeners = false;
    bool _hasClientDisconnected = false;
    bool _hasSentClientCharacterCustomizationEventToServer = false;
    Running _customization;
    /// Their robots are not ready yet.
    std::vector<Hold<ArmorAppliedEvent>> _armorEventsWaitingForEntity;
};

} // namespace tarnwick
