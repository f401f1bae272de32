#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

class Character;

/// The clock of a challenge against time. It runs from the first arrival in the arena; enemies that fall give time, and
/// when there is none left the arena's lasers come on. The server counts, and all show it. A player who leaves a run of
/// his own finds the seconds again that were left.
class TimeAttackManager : public EntityEventListener<TimeAttackManagerState>
{
public:
    /// Seconds.
    float StartTime = 60;
    float TimeAddedPerEnemyKill = 0, TimeAddedPerEnemyKillSingleplayer = 0, TimeAddedOnTeamRevive = 0;
    float TimeAddedForClone = 0;
    /// On while the time is up.
    Ref<Object> AutoLaserTrigger;

    static void Describe(TypeOf<TimeAttackManager>& type);

    /// The one of this game, or none.
    static Found<TimeAttackManager> Instance();
    /// Whole seconds; -1 when it has ended.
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
