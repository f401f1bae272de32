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

/// Leads through a run of several players; there is one only while that lasts. What happens next its CoopReferee
/// decides, on the server, together with the RoundLoop; clients follow the state.
///
/// Once it is detached, every question has its neutral answer.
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
    /// From the fall of the last player to the team's return, and from that to its ride up.
    float WaitBeforeSpawningClone = 0;
    int WaitAfterTeamReviveToAutoTriggerElevator = 0;
    /// From the middle of the lift, to either side.
    MinMaxRange ElevatorSpawnOffsetXZ;
    /// Of a public challenge: from then on nobody new is sent into it.
    int ChallengeLevelsWonToSetInProgress = 0;

    ArenaCoopManager();
    ~ArenaCoopManager() override;
    static void Describe(TypeOf<ArenaCoopManager>& type);

    /// Nobody is waited for any more.
    bool IsMatchStarted() const override { return !IsDetached() && !State()->IsWaitingForPlayersToJoin; }
    bool CanHostStartNow() const override { return !IsDetached() && State()->IsWaitingForPlayersToJoin; }
    /// Whether players can hurt one another.
    bool IsFriendlyFireOn() const { return !IsDetached() && State()->IsFriendlyFireOn; }
    bool HasLostGame() const { return !IsDetached() && State()->HasLostGame; }
    bool IsMatchOver() const override { return HasLostGame(); }
    bool HasRoundStarted() const { return !IsDetached() && State()->HasRoundStarted; }
    int GetNumberOfLevelsWon() const { return IsDetached() ? 0 : State()->NumLevelsWon.Get(); }
    int GetNumSharedClones() const { return IsDetached() ? 0 : State()->SharedNumClones.Get(); }
    /// For what its host chooses.
    bool IsWaitingToStartInviteMatch() const { return !IsDetached() && State()->IsWaitingForInviteConfiguration; }
    bool IsWaitingForHost() const override { return IsWaitingToStartInviteMatch(); }
    std::string DescribeWait() const override;
    bool IsCombatActive() const { return HasRoundStarted() && !State()->HasWonRound; }
    bool IsCombatActiveOrElevatorMovingToArena() const;
    /// In the waiting room the same clock runs out when the run begins. -1 once it is detached. No time runs when it is
    /// below zero.
    int GetSecondsLeftOfUpgradeTime() const;
    bool IsTooLateToGetUpgrades() const;
    /// On the server.
    bool HasServerSpawnedLevelBeyondWaitingRoom() const;

    // On the server. Clients follow these.
    void SetHasRoundStarted(bool value);
    void SetHasWonRound(bool value);
    void SetIsGarbageDoorOpen(bool value);
    void SetArenaPreviewCameraActive(bool active);
    /// For whoever falls when nobody else is left.
    void CreateSharedClone();
    void OnLevelDefeatedServer();
    /// At any time: latecomers appear in the lift.
    bool CanNewPlayersJoin() const override { return true; }
    bool IsOpenForMatchmaking() const override;

    // On the server: what clients ask for.
    /// The host has chosen the rules.
    void OnClientCustomizationEventReceived();
    void OnClientRequestsStartingMatch() override;
    void OnClientWantsToPlayAgain(const std::string& playFabID) override;
    /// The first valid choice counts.
    void ProcessClientPicksChallengeEvent(const ClientPicksChallengeEvent& challengeEvent);
    /// The station that holds the sender's robot lets it go.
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
    void celebrateOnClient();

    const std::unique_ptr<CoopReferee> _referee;
    /// On this client; the first victory, in the waiting room, is not announced.
    bool _hasWonOneLevel = false;
};

} // namespace tarnwick
