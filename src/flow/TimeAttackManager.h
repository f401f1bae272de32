#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

class Character;

/// The clock of a time attack challenge. It starts when the players first arrive in the arena. Destroyed enemies add
/// time, and when the time is up, the arena's lasers switch on. The server runs the clock, and everyone sees it. A
/// single player who leaves the run and comes back gets the remaining time back.
class TimeAttackManager : public EntityEventListener<TimeAttackManagerState>
{
public:
    /// In seconds.
    float StartTime = 60;
    float TimeAddedPerEnemyKill = 0, TimeAddedPerEnemyKillSingleplayer = 0, TimeAddedOnTeamRevive = 0;
    float TimeAddedForClone = 0;
    /// Active while the time is up.
    Ref<Object> AutoLaserTrigger;

    static void Describe(TypeOf<TimeAttackManager>& type);

    /// Returns the clock of the current game, or null.
    static Found<TimeAttackManager> Instance();
    /// In whole seconds; -1 once the clock has been detached.
    int GetTimeLeft() const;
    bool IsDetached() const { return _isDetached; }

    void OnCreated() override;
    void Attached() override;
    void Detached() override;
    void SimulateOwner() override;

private:
    void startServerClock();
    void addTime(float seconds);
    void onCharacterKilled(Character* killed);
    void onTeamRevived() { addTime(TimeAddedOnTeamRevive); }
    void onCloneActivated() { addTime(TimeAddedForClone); }
    void onLiftArrived();
    void keepWithRun(int timeLeft);
    void onLevelDefeated() { keepWithRun(GetTimeLeft()); }
    void onTimeLeftChanged();
    void onCountdownStarted();

    bool _isDetached = false;
    float _serverTimeLeft = 0;
    int _timeLeftAtArrival = 0;
    bool _hasAddedServerEventListeners = false;
};

} // namespace tarnwick
