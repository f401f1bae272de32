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

/// Coordinates the peers of a match, and forwards their events to the classes that handle them. Clients follow the
/// server. The server's decisions are made in MatchServer, and the choice of levels in MatchLevels.
///
/// Any client can send an event to all others, where it appears to come from the server. So only the server acts on
/// clients' requests, and it identifies the sender by the connection.
class MultiplayerMatchManager : public TavrinGlobalEventListenerSingleton<MultiplayerMatchManager>
{
public:
    /// Seconds that a player in a duel has to choose upgrades.
    float MaxTimeToSelectUpgrades = 60;
    /// Seconds after the player's arrival at a station.
    float TimeToWaitBeforeShowingUpgradeUI = 1.6f;

    MultiplayerMatchManager();
    ~MultiplayerMatchManager() override;
    static void Describe(TypeOf<MultiplayerMatchManager>& type);

    // The session.
    /// False if this client is leaving its server or has lost the connection. It must not send events then.
    static bool IsServerConnectionAvailableForSendingClientEvents();
    /// True if this client has lost its server.
    bool HasClientDisconnected() const { return _hasClientDisconnected; }
    void OnClientStartedConnecting();
    /// For a dedicated server, when its scene has started. Lets players in and chooses a level.
    void OnMultiplayerGameServerStarted();
    MatchServer& Server() const { return *_server; }

    // The progress of the match. The first two throw std::logic_error if there is no match.
    bool IsMatchStarted() const;
    bool IsMatchOver() const;
    bool IsPlayerStillInMatch(const PlayerInfoState& playerInfoState) const;
    // The kind of private game that this server hosts.
    bool IsGameModeDuelInvite() const { return _gameModeString == GameModeStrings::DuelInvite; }
    bool IsGameModeBattleRoyaleInvite() const { return _gameModeString == GameModeStrings::BattleRoyaleInvite; }
    bool IsGameModeCoopInvite() const { return _gameModeString == GameModeStrings::CoopInvite; }
    bool IsGameModeCoopChallengeInvite() const { return _gameModeString == GameModeStrings::CoopChallengeInvite; }
    /// The name that matchmaking uses for this server's game mode; empty on other peers.
    const std::string& GetGameModeString() const { return _gameModeString; }
    void SetGameModeString(std::string gameModeString) { _gameModeString = std::move(gameModeString); }

    // Levels.
    void OnLevelStateCreated(MultiplayerLevelState& multiplayerLevelState);
    /// For the server: moves everyone to another level.
    void SwitchToRandomLevel(LevelTags includeTags, LevelTags excludeTags);
    /// For the server, when players want another match: chooses another level and creates a new MatchLeader.
    void StartOver();
    /// True if this peer has loaded the level.
    bool HasLoadedCurrentLevel() const;
    /// True while this peer is building the level.
    bool IsLoadingLevel() const;
    /// When a client has loaded the level, it tells the server, and sends how its player's robot should look.
    void trySendClientLoadedLevelEventAndStartCombat();
    void SendClientCharacterCustomizationEvent();

    /// True if the robot has been given armour that this peer has not put on it yet.
    bool IsArmorWaitingFor(NetworkId robot) const;

    // Spawn stations. If several match, these return the first in the list; null if there is none.
    /// Prefers a station with nobody in it.
    MultiplayerSpawnPoint* GetFreeSpawnPointForTeam(int teamIndex) const;
    MultiplayerSpawnPoint* GetSpawnPointCurrentlySpawningTeam(int teamIndex) const;
    MultiplayerSpawnPoint* GetSpawnPointClosestTo(const Vector3& position) const;
    // For the server.
    /// Spawns the players who have chosen their upgrades.
    void SpawnAllReadyPlayersWaitingAtSpawnPoints();
    void CloseSpawnPointForPlayer(FirstPersonMover& player);
    /// Called when the player's time to choose is up.
    void SetHasSelectedUpgradesAndCloseSpawnPoint(const std::string& playFabID);

    // Administrator commands.
    /// A client requests the command, and the server checks whether its player is allowed to give it. On other peers
    /// nothing is sent.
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
    // From clients to the server.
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
    // From clients to everyone.
    void OnEvent(ClientWantsToPlayAgainEvent& event) override;
    // From the server.
    void OnEvent(ArenaLiftArrivedEvent& event) override;
    void OnEvent(ArenaLiftStartedEvent& event) override;
    void OnEvent(ArmorAppliedEvent& event) override;
    void OnEvent(ArmorWeldedEvent& event) override;
    void OnEvent(BlockSwordEvent& event) override;
    void OnEvent(CreateCoopSpawnVFXEvent& event) override;
    void OnEvent(DebugServerLogEvent& event) override;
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
    // These return false if the robot does not exist yet.
    bool tryApplyArmor(const ArmorAppliedEvent& event);
    bool tryWeldArmor(const ArmorWeldedEvent& event);
    /// Returns the player who sent a request to this server, or null.
    MultiplayerPlayerInfoState* senderOf(const NetworkEvent& event) const;

    const std::unique_ptr<MatchLevels> _levels;
    const std::unique_ptr<MatchServer> _server;
    std::string _gameModeString;
    bool _hasAddedEventListeners = false;
    bool _hasClientDisconnected = false;
    bool _hasSentClientCharacterCustomizationEventToServer = false;
    Running _customization;
    // Events whose robots are not ready yet.
    std::vector<Hold<ArmorAppliedEvent>> _armorEventsWaitingForEntity;
    std::vector<Hold<ArmorWeldedEvent>> _weldsWaitingForEntity;
};

} // namespace tarnwick
