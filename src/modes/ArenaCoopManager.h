#pragma once
#include "ai/EnemyType.h"
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "modes/MatchLeader.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

class Character;
class ClientPicksChallengeEvent;
class ClientRequestsUpgradeBotRelease;
class CoopReferee;

/// Manages a co-op run, and only exists while the run lasts. On the server, its CoopReferee and the RoundLoop decide
/// what happens next; clients follow the state. Once it is detached, all getters return neutral defaults.
class ArenaCoopManager : public Singleton<ArenaCoopManager, EntityEventListener<ArenaCoopManagerState>, MatchLeader>
{
public:
    // The waiting room. Times are in seconds.
    int MaxWaitingRoomEnemies = 0;
    std::vector<EnemyType> WaitingRoomEnemyTypes;
    float WaitBetweenWaitingRoomEnemies = 0;
    int MaxGarbageToAllowInWaitingRoom = 0;

    // The run.
    int SelectUpgradesDuration = 0;
    /// From the death of the last player to the team's return, and from there until the lift goes up.
    float WaitBeforeSpawningClone = 0;
    int WaitAfterTeamReviveToAutoTriggerElevator = 0;
    /// Distance from the centre of the lift, to either side.
    MinMaxRange ElevatorSpawnOffsetXZ;
    /// For public challenges: after this many levels won, no new players are sent into the run.
    int ChallengeLevelsWonToSetInProgress = 0;

    ArenaCoopManager();
    ~ArenaCoopManager() override;
    static void Describe(TypeOf<ArenaCoopManager>& type);

    /// True when the run no longer waits for players.
    bool IsMatchStarted() const override { return !IsDetached() && !State()->IsWaitingForPlayersToJoin; }
    bool CanHostStartNow() const override
    {
        return !IsDetached() && State()->IsWaitingForPlayersToJoin && !State()->IsWaitingForInviteConfiguration;
    }
    /// True if players can hurt each other.
    bool IsFriendlyFireOn() const { return !IsDetached() && State()->IsFriendlyFireOn; }
    bool HasLostGame() const { return !IsDetached() && State()->HasLostGame; }
    bool IsMatchOver() const override { return HasLostGame(); }
    bool IsServerClosing() const override;
    bool HasRoundStarted() const { return !IsDetached() && State()->HasRoundStarted; }
    int GetNumberOfLevelsWon() const { return IsDetached() ? 0 : State()->NumLevelsWon.Get(); }
    int GetNumSharedClones() const { return IsDetached() ? 0 : State()->SharedNumClones.Get(); }
    /// True while the host is choosing the settings of a private run.
    bool IsWaitingToStartInviteMatch() const { return !IsDetached() && State()->IsWaitingForInviteConfiguration; }
    bool IsWaitingForHost() const override { return IsWaitingToStartInviteMatch(); }
    std::string DescribeWait() const override;
    bool IsCombatActive() const { return HasRoundStarted() && !State()->HasWonRound; }
    bool IsCombatActiveOrElevatorMovingToArena() const;
    /// In the waiting room, returns the seconds until the run starts. Returns a negative number if there is no
    /// countdown.
    int GetSecondsLeftOfUpgradeTime() const;
    bool IsTooLateToGetUpgrades() const;
    /// On the server.
    bool HasServerSpawnedLevelBeyondWaitingRoom() const;

    // On the server. Clients follow these.
    void SetHasRoundStarted(bool value);
    void SetHasWonRound(bool value);
    void SetIsGarbageDoorOpen(bool value);
    void SetArenaPreviewCameraActive(bool active);
    /// Creates a clone for a player who dies when nobody else is left.
    void CreateSharedClone();
    void OnLevelDefeatedServer();
    /// Players can join at any time, and latecomers appear in the lift. But nobody joins a challenge that has been won:
    /// they would get the credit without having played.
    bool CanNewPlayersJoin() const override;
    bool IsOpenForMatchmaking() const override;

    // Requests from clients, on the server.
    /// The host has chosen the settings.
    void OnClientCustomizationEventReceived();
    void OnClientRequestsStartingMatch() override;
    void OnClientWantsToPlayAgain(const std::string& playFabID) override;
    /// Only the first valid choice counts.
    void ProcessClientPicksChallengeEvent(const ClientPicksChallengeEvent& challengeEvent);
    /// Makes the station that holds the sender's robot release it.
    void OnClientRequestsUpgradeBotRelease(const ClientRequestsUpgradeBotRelease& releaseEvent);

    void Attached() override;
    void SimulateOwner() override;
    void OnDestroyed() override;

private:
    void addClientEventListeners();
    void onCharacterKilledClient(Character* killedCharacter);
    void onHasRoundStartedChanged();
    void onHasWonRoundChanged();
    void onHasLostGameChanged();
    void onSharedNumClonesChanged();
    void onIsGarbageDoorOpenChanged();
    void onWaitingForInviteConfigurationChanged();
    void onIsWaitingForPlayersToJoinChanged();
    void onArenaPreviewCameraActiveChanged();
    void onUpgradeTimerStartTimeChanged();
    void onActiveChallengeIDChanged();
    void followChallenge();
    void celebrateOnClient();

    const std::unique_ptr<CoopReferee> _referee;
    /// For this client only. The first victory, in the waiting room, is not announced.
    bool _hasWonOneLevel = false;
    /// The challenge that this peer plays.
    std::string _challengeID;
};

} // namespace tarnwick
