#include "modes/ArenaCoopManager.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/CoopReferee.h"
#include "modes/WaitingWords.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "presentation/arena/ArenaCameraTarget.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/photo/FlyingCameraController.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/DifficultyShiftUI.h"
#include "ui/match/CoopUpgradeTimerUI.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/results/EndlessCoopResultScreen.h"
#include "ui/widgets/MenuHelpers.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"
#include <cmath>

namespace tarnwick
{

namespace
{
/// Players who come back during a fight get a robot only after it. Until then, they watch the others.
Routine watchWhileThereIsNoRobot(const ArenaCoopManager& run)
{
    constexpr double secondsToGetRobot = 2;
    for (double lastView = Time().Now;; co_await NextFrame())
        if (run.IsDetached() || run.IsWaitingToStartInviteMatch() || run.HasLostGame() ||
            !MultiplayerMatchManager::Instance()->HasLoadedCurrentLevel() ||
            CharacterTracker::Instance()->IsLocalMultiplayerCharacterAlive())
            lastView = Time().Now;
        else if (Time().Now > lastView + secondsToGetRobot)
            MultiplayerSpectateManager::Instance()->EnterSpectatorMode();
}
} // namespace

ArenaCoopManager::ArenaCoopManager() : _referee(std::make_unique<CoopReferee>(*this)) {}
ArenaCoopManager::~ArenaCoopManager() = default;

void ArenaCoopManager::Describe(TypeOf<ArenaCoopManager>& type)
{
    using T = ArenaCoopManager;
    type.Field("MaxWaitingRoomEnemies", &T::MaxWaitingRoomEnemies).AtLeast(0);
    type.Field("WaitingRoomEnemyTypes", &T::WaitingRoomEnemyTypes);
    type.Field("WaitBetweenWaitingRoomEnemies", &T::WaitBetweenWaitingRoomEnemies).AtLeast(0);
    type.Field("MaxGarbageToAllowInWaitingRoom", &T::MaxGarbageToAllowInWaitingRoom).AtLeast(0);
    type.Field("SelectUpgradesDuration", &T::SelectUpgradesDuration).AtLeast(0);
    type.Field("WaitBeforeSpawningClone", &T::WaitBeforeSpawningClone).AtLeast(0);
    type.Field("WaitAfterTeamReviveToAutoTriggerElevator", &T::WaitAfterTeamReviveToAutoTriggerElevator).AtLeast(0);
    type.Field("ElevatorSpawnOffsetXZ", &T::ElevatorSpawnOffsetXZ);
    type.Field("ChallengeLevelsWonToSetInProgress", &T::ChallengeLevelsWonToSetInProgress).AtLeast(0);
}

// --- Queries ---

std::string ArenaCoopManager::DescribeWait() const
{
    if (IsDetached() || HasLostGame())
        return {};
    const bool isHost = MultiplayerMatchmakingManager::Instance()->IsLocalPlayerHostOfCustomMatch();
    if (IsWaitingToStartInviteMatch())
        return isHost ? std::string() : WaitingWords::HostChoosesRules();
    if (!IsMatchStarted())
        return WaitingWords::WaitingRoom();
    // After the last level of a challenge, nobody needs the lift, and the fallen do not come back.
    const bool isLastLevel =
        GameModeManager::IsCoopChallenge() && ChallengeManager::Instance()->IsOnLastLevelOfChallenge();
    if (IsCombatActive())
    {
        // Newcomers may watch while they load the level, but then they get a robot at once.
        const bool isOut = MultiplayerSpectateManager::Instance()->IsInMultiplayerSpectatorMode() &&
                           !MultiplayerMatchManager::Instance()->IsLoadingLevel();
        const bool canBeWon = CharacterTracker::Instance()->IsAnyPlayerAlive();
        return isOut && canBeWon && !isLastLevel ? Translated("coopComeBack") : std::string();
    }
    if (State()->HasWonRound && isLastLevel)
        return {};
    constexpr float depth = 5; // anything this far below the arena counts as down
    const ArenaLift& lift = *ArenaLiftManager::Instance()->Lift;
    const bool isLiftDown = lift.PlayerSpawnPoint->Position().Y < -depth;
    if (!State()->HasWonRound && (!isLiftDown || lift.IsCurrentlyMoving()))
        return {};
    const auto isMissing = [&](const FirstPersonMover& player)
    {
        return !lift.IsPositionInsideElevatorXZ(player.Position(), 0) &&
               (!State()->HasWonRound || player.Position().Y > -depth);
    };
    const FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
    if (robot && robot->IsAlive() && isMissing(*robot))
        return !State()->HasWonRound ? std::string() : Translated(isLiftDown ? "coopJumpDown" : "coopToLift");
    for (const FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
        if (MultiplayerPlayerInfoState* record =
                MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(player->GetPlayFabID());
            record && isMissing(*player))
            return Format(Translated("waitFor"), WaitingWords::NameOf(*record));
    return {};
}

bool ArenaCoopManager::IsServerClosing() const { return HasLostGame() || _referee->HasWonChallenge(); }

bool ArenaCoopManager::IsCombatActiveOrElevatorMovingToArena() const
{
    return IsCombatActive() || ArenaLiftManager::Instance()->IsEnRouteToArena();
}

int ArenaCoopManager::GetSecondsLeftOfUpgradeTime() const
{
    if (IsDetached())
        return -1;
    return static_cast<int>(std::lrint(State()->UpgradeTimerStartTime - TimeManager::GetTavrinServerTime() +
                                       static_cast<float>(SelectUpgradesDuration)));
}

bool ArenaCoopManager::IsTooLateToGetUpgrades() const
{
    return !IsDetached() && State()->UpgradeTimerStartTime > 0 && GetSecondsLeftOfUpgradeTime() < 6;
}

bool ArenaCoopManager::HasServerSpawnedLevelBeyondWaitingRoom() const
{
    return _referee->HasSpawnedLevelBeyondWaitingRoom();
}

// --- The server ---

bool ArenaCoopManager::CanNewPlayersJoin() const { return !_referee->HasWonChallenge(); }
bool ArenaCoopManager::IsOpenForMatchmaking() const { return !_referee->IsClosedToStrangers(); }

void ArenaCoopManager::SetHasRoundStarted(bool value)
{
    if (!IsDetached())
        State()->HasRoundStarted = value;
}

void ArenaCoopManager::SetHasWonRound(bool value)
{
    if (!IsDetached())
        State()->HasWonRound = value;
}

void ArenaCoopManager::SetIsGarbageDoorOpen(bool value)
{
    if (!IsDetached())
        State()->IsGarbageDoorOpen = value;
}

void ArenaCoopManager::SetArenaPreviewCameraActive(bool active)
{
    if (!IsDetached())
        State()->ArenaPreviewCameraActive = active;
}

void ArenaCoopManager::CreateSharedClone()
{
    if (!IsDetached() && TheSession().IsServer())
        State()->SharedNumClones += 1;
}

void ArenaCoopManager::OnLevelDefeatedServer() { _referee->OnLevelDefeated(); }
void ArenaCoopManager::OnClientCustomizationEventReceived() { _referee->OnRulesReceived(); }
void ArenaCoopManager::OnClientRequestsStartingMatch() { _referee->EndWaiting(); }
void ArenaCoopManager::OnClientWantsToPlayAgain(const std::string& playFabID)
{
    _referee->OnWantsToPlayAgain(playFabID);
}
void ArenaCoopManager::ProcessClientPicksChallengeEvent(const ClientPicksChallengeEvent& challengeEvent)
{
    _referee->OnChallengePicked(challengeEvent.ChallengeID);
}

void ArenaCoopManager::OnClientRequestsUpgradeBotRelease(const ClientRequestsUpgradeBotRelease& releaseEvent)
{
    for (UpgradeStation* station : UpgradeManager::Instance()->CoopUpgradeStations)
        if (station)
            station->ServerReleasePlayerOf(releaseEvent.Source(), releaseEvent.UseWelding);
}

void ArenaCoopManager::SimulateOwner() { _referee->Advance(); }

// --- All peers ---

void ArenaCoopManager::Attached()
{
    using T = ArenaCoopManager;
    ArenaCoopManagerState& state = *State();
    state.HasRoundStarted.AddCallback(this, &T::onHasRoundStartedChanged);
    state.HasWonRound.AddCallback(this, &T::onHasWonRoundChanged);
    state.HasLostGame.AddCallback(this, &T::onHasLostGameChanged);
    state.SharedNumClones.AddCallback(this, &T::onSharedNumClonesChanged);
    state.IsGarbageDoorOpen.AddCallback(this, &T::onIsGarbageDoorOpenChanged);
    state.IsWaitingForInviteConfiguration.AddCallback(this, &T::onWaitingForInviteConfigurationChanged);
    state.IsWaitingForPlayersToJoin.AddCallback(this, &T::onIsWaitingForPlayersToJoinChanged);
    state.ArenaPreviewCameraActive.AddCallback(this, &T::onArenaPreviewCameraActiveChanged);
    state.UpgradeTimerStartTime.AddCallback(this, &T::onUpgradeTimerStartTimeChanged);
    state.ActiveChallengeID.AddCallback(this, &T::onActiveChallengeIDChanged);
    if (TheSession().IsServer())
        return _referee->Begin();
    // A player who comes back after the victory must know what has been won before the callbacks celebrate it.
    if (!state.ActiveChallengeID.Get().empty())
        followChallenge();
    // No callback follows if a player joins between two fights, because the state has its first values again.
    if (IsMatchStarted())
        onHasRoundStartedChanged();
    Start(watchWhileThereIsNoRobot(*this));
    addClientEventListeners();
    UpgradeManager::Instance()->RefreshUpgradeStationsVisibility();
    if (GameUIRoot* panels = GameUIRoot::Instance())
    {
        // These panels may still show the previous run.
        panels->EndlessCoopResultScreen->Hide();
        panels->DifficultyShiftUI->Reset();
        if (!state.IsWaitingForInviteConfiguration)
            panels->MultiplayerConnectingScreen->Hide();
        panels->SetPlayerHUDVisible(true);
        panels->CoopWaiting->SetActive(true);
    }
    if (GameModeManager::ShouldCoopClientsPickChallengeID() && state.ActiveChallengeID.Get().empty())
        if (const std::string wanted = ChallengeManager::Instance()->GetCoopChallengeIDRequestedByClient();
            !wanted.empty())
            ClientPicksChallengeEvent::Post(GlobalTargets::OnlyServer, wanted);
}

void ArenaCoopManager::OnDestroyed() { _referee->End(); }

void ArenaCoopManager::addClientEventListeners()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &ArenaCoopManager::onCharacterKilledClient);
    events.AddEventListener(GlobalEvents::ClientGainedControlOfCharacter,
                            Callback<>(*this,
                                       []
                                       {
                                           MultiplayerSpectateManager::Instance()->ExitSpectatorMode();
                                           // It is still open for players who join while the host is asked again.
                                           if (GameUIRoot* panels = GameUIRoot::Instance())
                                               panels->MultiplayerConnectingScreen->Hide();
                                       }));
    events.AddEventListener(GlobalEvents::LevelCleanupStarted,
                            Callback<>(*this, [] { GarbageManager::Instance()->MoveUnclaimedGarbageToGarbageRoom(); }));
}

void ArenaCoopManager::onCharacterKilledClient(Character* killedCharacter)
{
    if (killedCharacter->IsMainPlayer())
        MultiplayerSpectateManager::Instance()->EnterSpectatorMode();
    if (!IsMatchStarted())
        GarbageManager::Instance()->DestroyAllGarbageExceedingCount(MaxGarbageToAllowInWaitingRoom);
}

void ArenaCoopManager::onHasRoundStartedChanged()
{
    if (TheSession().IsClient())
        GameFlowManager::Instance()->SetHasRoundStartedFromNetworkUpdate(State()->HasRoundStarted);
}

void ArenaCoopManager::onHasWonRoundChanged()
{
    if (!TheSession().IsClient())
        return;
    GameFlowManager::Instance()->SetHasWonLevelFromNetworkUpdate(State()->HasWonRound);
    if (State()->HasWonRound)
        celebrateOnClient();
}

void ArenaCoopManager::celebrateOnClient()
{
    GameFlowManager& game = *GameFlowManager::Instance();
    game.PlayVictorySound(std::exchange(_hasWonOneLevel, true));
    game.StopAllSawblades();
    if (!LevelManager::Instance()->IsCurrentLevelHidingTheArena())
        AudienceManager::Instance()->PlayAudienceReaction(AudienceReactionType::VictoryCheer);
    DispatchEvent(GlobalEvents::LevelDefeated);
    if (ChallengeManager& challenges = *ChallengeManager::Instance();
        GameModeManager::IsCoopChallenge() && challenges.HasJustCompletedChallenge())
    {
        challenges.SetCoopChallengeDefeatedThisPlaythrough();
        game.ShowChallengeDefeatedUIAndMarkItComplete();
    }
}

void ArenaCoopManager::onHasLostGameChanged()
{
    if (!State()->HasLostGame)
        return;
    if (!TheSession().IsClient())
        return AIManager::Instance()->DeactivateEnemyAI();
    MultiplayerSpectateManager& spectator = *MultiplayerSpectateManager::Instance();
    const bool hasJustJoined = !Camera::Main();
    if (hasJustJoined)
        spectator.EnterSpectatorMode(); // creates a camera
    spectator.ExitSpectatorMode();
    if (hasJustJoined)
    {
        const ArenaCameraTarget& view = *ArenaCameraManager::Instance()->WideArenaTarget;
        spectator.GetCameraController().Self().SetPose(view.Position(), view.Rotation());
    }
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->RoundDefeat);
    if (GameUIRoot* panels = GameUIRoot::Instance())
        panels->EndlessCoopResultScreen->Show(0);
}

void ArenaCoopManager::onSharedNumClonesChanged() { DispatchEvent(GlobalEvents::NumSharedCoopClonesChanged); }

void ArenaCoopManager::onIsGarbageDoorOpenChanged()
{
    if (!TheSession().IsClient())
        return;
    GarbageManager& garbage = *GarbageManager::Instance();
    State()->IsGarbageDoorOpen ? garbage.OpenGarbageShute() : garbage.CloseGarbageShute();
}

void ArenaCoopManager::onWaitingForInviteConfigurationChanged()
{
    if (State()->IsWaitingForInviteConfiguration)
        return;
    if (GameUIRoot* panels = GameUIRoot::Instance())
        panels->MultiplayerConnectingScreen->Hide();
    DispatchEvent(GlobalEvents::CoopInviteConfigurationReceived);
}

void ArenaCoopManager::onIsWaitingForPlayersToJoinChanged()
{
    if (!State()->IsWaitingForPlayersToJoin)
        DispatchEvent(GlobalEvents::CoopWaitingForPlayersComplete);
}

void ArenaCoopManager::onArenaPreviewCameraActiveChanged()
{
    if (TheSession().IsClient())
        ArenaCameraManager::Instance()->SetArenaPreviewModeActive(State()->ArenaPreviewCameraActive);
}

void ArenaCoopManager::onUpgradeTimerStartTimeChanged()
{
    GameUIRoot* panels = TheSession().IsClient() ? GameUIRoot::Instance() : nullptr;
    if (panels)
        GetSecondsLeftOfUpgradeTime() >= 1 ? panels->CoopUpgradeTimerUI->Show() : panels->CoopUpgradeTimerUI->Hide();
}

void ArenaCoopManager::onActiveChallengeIDChanged()
{
    if (_challengeID != State()->ActiveChallengeID.Get())
        followChallenge();
}

void ArenaCoopManager::followChallenge()
{
    _challengeID = State()->ActiveChallengeID;
    ChallengeManager::Instance()->SetActiveCoopChallenge(_challengeID);
}

} // namespace tarnwick
