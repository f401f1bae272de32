#include "flow/run/RoundLoop.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "flow/lift/ReturnToElevatorManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "flow/run/RoundShow.h"
#include "flow/run/StartUp.h"
#include "match/MultiplayerMatchManager.h"
#include "modes/ArenaCoopManager.h"
#include "presentation/audience/AudienceManager.h"
#include "robot/character/Character.h"
#include "story/CutSceneManager.h"
#include "story/garbage/GarbageManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "ui/debug/DebugManager.h"

namespace tarnwick
{

namespace
{
bool liftIsFor(ArenaLiftPosition place) { return ArenaLiftManager::Instance()->GetLiftTarget() == place; }
bool liftMayLeaveAgain() { return ArenaLiftManager::Instance()->Lift->GetTimeSinceMovingStarted() > 1; }

bool isLevelBeingBuilt(const Running& nextLevel)
{
    return nextLevel.IsRunning() || LevelManager::Instance()->IsSpawningCurrentLevel();
}

void tellServerLog(const std::string& line)
{
    if (DebugManager* debug = DebugManager::Instance();
        debug && TheSession().IsServer() && debug->IsServerLoggingEnabled())
        debug->TryLogServerDebugMessage(line);
}

/// True if the scene after the level's last fight starts where the player is standing.
bool leadsOutOfTheArena()
{
    const LevelManager& levels = *LevelManager::Instance();
    return levels.LastSpawnedLevelHasTag(LevelTags::GarbageEscape) ||
           levels.LastSpawnedLevelHasTag(LevelTags::GarbageBotEscape);
}
} // namespace

void RoundLoop::Listen()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterKilled, Callback<Character*>(_game, [this](Character* character)
                                                                                { onCharacterKilled(character); }));
    for (Event<> name : {GlobalEvents::CloneActivated, GlobalEvents::TeamRevivedServer})
        events.AddEventListener(name, Callback<>(_game, [this] { onCloneActivated(); }));
}

// --- State ---

bool RoundLoop::IsLost() const
{
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    // A single player may be in a ship. Also, bodies that the player's mind has left stay alive without it.
    const Character* player = GameModeManager::IsMultiplayer() ? nullptr : everybody.GetPlayer();
    // In a player's challenge, the clones of the next run are there as soon as this one is lost.
    const bool hasClone = !GameModeManager::UsesChallengeExtraClones() && CloneManager::Instance()->GetNumClones() > 0;
    return !(player ? player->IsAlivePlayer() : everybody.IsAnyPlayerAlive()) && !hasClone && !IsWaitingToSpawnClone();
}

void RoundLoop::enter(RoundPhase phase)
{
    _phase = phase;
    if (ArenaCoopManager* coop = ArenaCoopManager::Instance(); coop && TheSession().IsServer())
        coop->SetHasRoundStarted(HasStarted());
}

void RoundLoop::setWon(bool value)
{
    _hasWonRound = value;
    if (ArenaCoopManager* coop = ArenaCoopManager::Instance(); coop && TheSession().IsServer())
        coop->SetHasWonRound(value);
}

void RoundLoop::Abandon()
{
    _nextLevel.Stop();
    enter(RoundPhase::Preparing);
    setWon(false);
}

void RoundLoop::FollowServerStarted(bool value)
{
    _phase = value ? RoundPhase::Fighting : RoundPhase::Preparing;
    refreshArenaMusic();
    if (!value)
        GarbageManager::Instance()->MoveUnclaimedGarbageToGarbageRoom();
}

void RoundLoop::FollowServerWon(bool value)
{
    _hasWonRound = value;
    refreshArenaMusic();
}

void RoundLoop::refreshArenaMusic() const
{
    if (!GameModeManager::IsMultiplayer() && IsLost())
        return; // it stays silent until the next run
    AudioManager& audio = *AudioManager::Instance();
    if (_hasWonRound)
        audio.PlayMusicClip(AudioLibrary::Instance()->VictoryMusic);
    else if (!HasStarted())
        audio.PlayMusicClip(AudioLibrary::Instance()->UpgradeRoomMusic);
    else if (const std::optional<AudioClipDefinition> music = CutSceneManager::Instance()->GetAndClearMusicOverride())
        audio.PlayMusicClip(*music);
    else
        audio.PlayCombatMusic();
}

// --- The lift ---

void RoundLoop::OnAllPlayersInStandingLift()
{
    ArenaLiftManager& lift = *ArenaLiftManager::Instance();
    if (!TheSession().IsServer() || HasStarted() || liftIsFor(ArenaLiftPosition::Arena) || !liftMayLeaveAgain() ||
        !lift.HasPlayerExitedLiftAfterItMoved())
        return;
    const ArenaCoopManager* coop = ArenaCoopManager::Instance();
    tellServerLog("OnAllPlayersInLiftThatsNotMoving _hasRoundStarted False LiftTarget " +
                  EnumName(lift.GetLiftTarget()) +
                  (coop ? Format(" CoopManager.HasRoundStarted {0}", coop->HasRoundStarted() ? "True" : "False") : ""));
    lift.SendLiftToArena();
    // A clone returns to the arena as it was, so the garbage stays.
    if (GarbageManager* garbage = GarbageManager::Instance(); !HasPlayerDied())
        DelegateScheduler::Instance()->Schedule(garbage, &GarbageManager::DestroyAllGarbage,
                                                lift.Lift->MoveUpHash.TimeToTravel * 0.5);
}

void RoundLoop::OnAnyoneInStandingLift()
{
    if (!TheSession().IsServer())
        return;
    ReturnToElevatorManager::Instance()->StopReturnSpeech();
    if (_hasWonRound && liftIsFor(ArenaLiftPosition::Arena) && liftMayLeaveAgain() &&
        LevelManager::Instance()->ShouldReturnToElevatorAfterVictory())
        ArenaLiftManager::Instance()->SendLiftToUpgradeRoom();
}

void RoundLoop::OnLiftArrived()
{
    const bool isAtArena = liftIsFor(ArenaLiftPosition::Arena);
    if (TheSession().IsClient())
    {
        if (isAtArena)
            RoundShow::AnnounceNewTier();
        return;
    }
    // A player can die on the way up. The fight must not start then, or the lift would never fetch the clone.
    if (isAtArena && !HasStarted() && !IsWaitingToSpawnClone())
    {
        if (!GameModeManager::IsMultiplayer())
        {
            RoundShow::ExplainControlsOnce();
            RoundShow::AnnounceNewTier();
        }
        StartCombat();
        if (leadsOutOfTheArena())
            RefreshIsLevelWon();
    }
    else if (!isAtArena && _hasWonRound)
    {
        if (CharacterTracker::Instance()->AreAllPlayersBelowTheArenaFloor())
            spawnNextLevelAndMoveGarbage();
        else
            ArenaLiftManager::Instance()->WaitForAllPlayersToReachUpgradeRoomThen(
                Callback<>(_game, [this] { spawnNextLevelAndMoveGarbage(); }));
    }
    refreshArenaMusic();
}

void RoundLoop::StartCombat()
{
    if (IsWaitingToSpawnClone())
        return; // the fight starts when the clone has arrived
    if (AIManager* enemies = AIManager::Instance())
        enemies->ActivateEnemyAI();
    enter(RoundPhase::Fighting);
    tellServerLog("StartCombat!");
}

// --- Deaths ---

void RoundLoop::onCharacterKilled(Character* character)
{
    if (GameModeManager::IsNonCoopMultiplayer() || (GameModeManager::IsCoop() && !TheSession().IsServer()) ||
        CutSceneManager::Instance()->ShouldGameIgnoreCharactersDying())
        return;
    if (character->IsClone())
    {
        const Character* killer = character->GetKiller();
        CloneManager::Instance()->OnPlayerKilledClone(killer && killer->IsMainPlayer());
    }
    else if (character->IsNeutral)
        return;
    else if (character->IsMainPlayer())
        onMainPlayerKilled(*character);
    else if (!GameModeManager::IsStoryModeAfterChapter3())
        _game.Start(waitThenRefreshIsLevelWon());
    else if (!(character->IsPlayerTeam && GameModeManager::IsStoryChapter3()) &&
             !CharacterTracker::Instance()->HasLivingEnabledEnemies())
        RoundShow::MarkEndOfSkirmish();
}

void RoundLoop::onMainPlayerKilled(Character& player)
{
    player.TakeFromPlayer(HeldBy::Game);
    RoundShow::MarkDeathOfPlayer();
    MetagameProgressManager::Instance()->SetLastLevelAndGameModeDiedOn(
        LevelManager::Instance()->GetLastSpawnedLevelID(), _game.GetCurrentGameMode());
    AIManager::Instance()->DeactivateEnemyAI();
    AudienceManager::Instance()->PlayAudienceReaction(AudienceReactionType::PlayerDeath);
    if (CloneManager::Instance()->GetNumClones() > 0)
    {
        enter(RoundPhase::AwaitingClone);
        CloneManager::Instance()->ActivateNextCloneAfterWait(RoundShow::SettleBetsBeforeNextClone(player.GetKiller()));
    }
    else
        RoundShow::LoseRun(player.GetKiller());
    DispatchEvent(GlobalEvents::PlayerKilled);
}

void RoundLoop::onCloneActivated()
{
    if (IsWaitingToSpawnClone())
        enter(RoundPhase::CloneReturning);
    // The level was won with the last body, or after its death by the fire that it had started. The clone must not be
    // sent up to an empty arena.
    if (_hasWonRound && !_nextLevel.IsRunning() && liftIsFor(ArenaLiftPosition::UpgradeRoom) &&
        LevelManager::Instance()->ShouldReturnToElevatorAfterVictory())
        spawnNextLevelAndMoveGarbage();
}

void RoundLoop::OnNoCloneLeft()
{
    enter(RoundPhase::Preparing);
    RoundShow::LoseRun(nullptr);
}

// --- Victory ---

Routine RoundLoop::waitThenRefreshIsLevelWon()
{
    co_await AfterPhysicsStep(); // the same strike may also kill the player
    // On the way up, enemies can die by themselves, for example on a belt that leads into lava. The players win when
    // they are there.
    co_await Until([this]
                   { return !isLevelBeingBuilt(_nextLevel) && !ArenaLiftManager::Instance()->IsEnRouteToArena(); });
    RefreshIsLevelWon();
}

void RoundLoop::RefreshIsLevelWon()
{
    const LevelManager& levels = *LevelManager::Instance();
    // Between two levels there are no enemies either, but that is not a victory.
    if (!TheSession().IsServer() || GameModeManager::IsMultiplayerDuel() || _hasWonRound ||
        isLevelBeingBuilt(_nextLevel) || CharacterTracker::Instance()->HasLivingEnemies() ||
        TwitchEnemySpawnManager::Instance()->IsWaitingToSpawnEnemies() ||
        GameModeManager::IsWaitingForCoopMatchToStart() || IsLost())
        return;
    if (leadsOutOfTheArena() && !HasStarted())
        return; // the player died before the last enemy did; the scene starts when the clone has arrived
    const bool leadsThroughGarbage = levels.LastSpawnedLevelHasTag(LevelTags::GarbageEscape);
    if (levels.ShouldCelebrateArenaVictoryForCurrentLevel())
        RoundShow::CelebrateVictoryAndStartReturnToElevator();
    else if (leadsThroughGarbage)
        CutSceneManager::Instance()->ShowGhostLowerForcefield();
    else if (levels.LastSpawnedLevelHasTag(LevelTags::GarbageBotEscape))
        RoundShow::StartGarbageBotEscapeScene();
    _game.StopAllSawblades();
    if (!(GameVersionManager::IsDemoVersion() && leadsThroughGarbage))
        setWon(true);
    DispatchEvent(GlobalEvents::LevelDefeated);
    // The last enemy can die after the players have come back below the arena, for example by falling down the shaft.
    if (liftIsFor(ArenaLiftPosition::UpgradeRoom) && !ChallengeManager::Instance()->IsOnLastLevelOfChallenge())
        _nextLevel = _game.Start(setUpNextLevel());
}

void RoundLoop::spawnNextLevelAndMoveGarbage()
{
    GarbageManager::Instance()->MoveUnclaimedGarbageToGarbageRoom();
    _nextLevel = _game.Start(setUpNextLevel());
}

Routine RoundLoop::setUpNextLevel()
{
    LevelManager& levels = *LevelManager::Instance();
    GarbageManager::Instance()->ResetGarbageDoors();
    ReturnToElevatorManager::Instance()->StopReturnSpeech();
    levels.CleanUpLevelThisFrame();
    co_await EndOfFrame();
    if (!IsWaitingToSpawnClone()) // a player who died on the way down is still waiting for a clone
        enter(RoundPhase::Preparing);
    setWon(false);
    refreshArenaMusic();
    if (ArenaCoopManager::Instance())
    {
        MultiplayerMatchManager::Instance()->SwitchToRandomLevel(LevelTags::None, LevelTags::None);
        co_await Until([] { return !MultiplayerMatchManager::Instance()->IsLoadingLevel(); });
    }
    else
    {
        co_await levels.SpawnCurrentLevel(true);
        if (levels.HasSpawnFailed())
        {
            StartUp::ReturnToTitleScreenWithMessage(StartUp::LevelCouldNotLoad);
            co_return;
        }
    }
    co_await EndOfFrame();
    RoundShow::IntroduceLevel(0);
}

} // namespace tarnwick
