/*
 * Runs a countdown on the server and shows it to the players through the shared state.
 * startServerClock sets the time and subscribes to the game's events, which add time through
 * addTime, while SimulateOwner takes time away during a fight. The exact time stays in
 * _serverTimeLeft, and the state holds it in whole seconds. In single player the time is also
 * stored with the run, so that it can be picked up again.
 */
#include "flow/TimeAttackManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "robot/character/Character.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/TimeAttackUI.h"

namespace tarnwick
{

namespace
{
struct LiveClock
{
    Ref<TimeAttackManager> Manager;
};
} // namespace

void TimeAttackManager::Describe(TypeOf<TimeAttackManager>& type)
{
    using T = TimeAttackManager;
    type.Field("StartTime", &T::StartTime);
    type.Field("TimeAddedPerEnemyKill", &T::TimeAddedPerEnemyKill);
    type.Field("TimeAddedPerEnemyKillSingleplayer", &T::TimeAddedPerEnemyKillSingleplayer);
    type.Field("TimeAddedOnTeamRevive", &T::TimeAddedOnTeamRevive);
    type.Field("TimeAddedForClone", &T::TimeAddedForClone);
    type.Field("AutoLaserTrigger", &T::AutoLaserTrigger);
}

Found<TimeAttackManager> TimeAttackManager::Instance() { return App::Current().Kept<LiveClock>().Manager.Get(); }

void TimeAttackManager::OnCreated() { App::Current().Kept<LiveClock>().Manager = this; }

// The state isn't read after detaching. The -1 also differs from 0, which means that the time is
// up.
int TimeAttackManager::GetTimeLeft() const { return _isDetached ? -1 : int(State()->TimeLeft); }

// --- On every peer ---

void TimeAttackManager::Attached()
{
    if (TheSession().IsServer())
        startServerClock();
    // A multiplayer server only runs the clock. In single player the same peer runs it and shows
    // it, so it passes through both halves.
    if (TheSession().IsServer() && !TheSession().IsSinglePlayer())
        return;
    State()->TimeLeft.AddCallback(this, &TimeAttackManager::onTimeLeftChanged);
    State()->HasCountdownStarted.AddCallback(this, &TimeAttackManager::onCountdownStarted);
    GameUIRoot::Instance()->TimeAttackUI->Show();
}

void TimeAttackManager::onTimeLeftChanged()
{
    if (!_isDetached)
        DispatchEvent(GlobalEvents::TimeAttackTimeLeftChanged);
}

void TimeAttackManager::onCountdownStarted()
{
    // startServerClock sets this value back to false, and that change must not show the clock.
    if (State()->HasCountdownStarted)
        GameUIRoot::Instance()->TimeAttackUI->Show();
}

void TimeAttackManager::Detached()
{
    _isDetached = true;
    GlobalEventManager* events = GlobalEventManager::Instance();
    // The flag is set only where startServerClock has run, so other peers have nothing to remove.
    // The list below must match the one in that method.
    if (!std::exchange(_hasAddedServerEventListeners, false) || !events)
        return;
    events->RemoveEventListener(GlobalEvents::CharacterKilled, this, &TimeAttackManager::onCharacterKilled);
    events->RemoveEventListener(GlobalEvents::TeamRevivedServer, this, &TimeAttackManager::onTeamRevived);
    events->RemoveEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &TimeAttackManager::onLiftArrived);
    events->RemoveEventListener(GlobalEvents::GameRestarted, this, &TimeAttackManager::startServerClock);
    events->RemoveEventListener(GlobalEvents::CloneActivated, this, &TimeAttackManager::onCloneActivated);
    events->RemoveEventListener(GlobalEvents::LevelDefeated, this, &TimeAttackManager::onLevelDefeated);
}

// --- On the server ---

void TimeAttackManager::startServerClock()
{
    // addTime adds to this value, so a restart with 12 seconds left would otherwise begin at 72
    // instead of 60.
    _serverTimeLeft = 0;
    const GameDataManager& run = *GameDataManager::Instance();
    // Kept time only counts in a single-player run with at least one level won. Any other start
    // uses StartTime.
    const std::optional<int> kept =
        TheSession().IsSinglePlayer() && run.GetNumberOfLevelsWon() > 0 ? run.GetTimeAttackTimeLeft() : std::nullopt;
    addTime(kept ? static_cast<float>(*kept) : StartTime);
    State()->HasCountdownStarted = false;
    // This method also listens to GameRestarted and so runs again. Adding the listeners twice
    // would count each kill twice.
    if (std::exchange(_hasAddedServerEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterKilled, this, &TimeAttackManager::onCharacterKilled);
    events.AddEventListener(GlobalEvents::TeamRevivedServer, this, &TimeAttackManager::onTeamRevived);
    events.AddEventListener(GlobalEvents::ArenaLiftArrivedAtArena, this, &TimeAttackManager::onLiftArrived);
    events.AddEventListener(GlobalEvents::GameRestarted, this, &TimeAttackManager::startServerClock);
    events.AddEventListener(GlobalEvents::CloneActivated, this, &TimeAttackManager::onCloneActivated);
    events.AddEventListener(GlobalEvents::LevelDefeated, this, &TimeAttackManager::onLevelDefeated);
}

void TimeAttackManager::addTime(float seconds)
{
    _serverTimeLeft = std::max(_serverTimeLeft + seconds, 0.0f);
    // Rounding up means that 0.2 seconds still show as 1, and 0 appears only when the time is
    // really up.
    State()->TimeLeft = static_cast<int>(std::ceil(_serverTimeLeft));
}

void TimeAttackManager::onLiftArrived()
{
    // This is the upper limit for the time kept with the run until the level is won.
    _timeLeftAtArrival = State()->TimeLeft;
    if (!State()->HasCountdownStarted)
        State()->HasCountdownStarted = true;
}

void TimeAttackManager::onCharacterKilled(Character* killed)
{
    constexpr float nearlyOver = 5, lastHelp = 5;
    const bool isPlayer = killed->IsPlayerTeam && !killed->IsNeutral && !killed->IsAIControlled();
    if (_isDetached || isPlayer || killed->IsNeutral || !State()->HasCountdownStarted)
        return;
    // With 5 seconds or less left, a kill gives 5 seconds whatever the configured bonus is: 4
    // becomes 9.
    addTime(_serverTimeLeft <= nearlyOver   ? lastHelp
            : TheSession().IsSinglePlayer() ? TimeAddedPerEnemyKillSingleplayer
                                            : TimeAddedPerEnemyKill);
}

void TimeAttackManager::keepWithRun(int timeLeft)
{
    if (TheSession().IsSinglePlayer())
        GameDataManager::Instance()->SetTimeAttackTimeLeft(timeLeft);
}

void TimeAttackManager::SimulateOwner()
{
    const GameFlowManager& game = *GameFlowManager::Instance();
    if (game.IsFightGoingOn() && !game.HasLostRound() && State()->HasCountdownStarted)
    {
        addTime(-Time().Step);
        // A player who leaves a level starts it again with all its enemies. So the time gained from them only counts
        // once the level has been won.
        keepWithRun(std::min(GetTimeLeft(), _timeLeftAtArrival));
    }
    // This runs outside a fight too, and it switches the object off again when a bonus lifts the
    // time above zero.
    if (AutoLaserTrigger)
        AutoLaserTrigger->SetActive(_serverTimeLeft <= 0);
}

} // namespace tarnwick
