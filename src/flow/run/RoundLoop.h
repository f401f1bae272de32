#pragma once
#include "engine/world/Routine.h"

namespace tarnwick
{

class Character;
class GameFlowManager;

enum class RoundPhase
{
    /// The players are below the arena or on their way up.
    Preparing,
    Fighting,
    /// The player has died, and the next clone is not active yet.
    AwaitingClone,
    /// The clone is active and returns to the unfinished fight in the arena.
    CloneReturning
};

/// The cycle of a run: up in the lift, a fight, a victory, down again, the next level. This class stores the current
/// phase, and changes it when the lift moves or a character dies. The server decides, and the clients of a co-op run
/// follow.
class RoundLoop
{
public:
    explicit RoundLoop(GameFlowManager& game) : _game(game) {}
    /// Starts listening for deaths.
    void Listen();

    bool HasStarted() const { return _phase == RoundPhase::Fighting; }
    bool IsWon() const { return _hasWonRound; }
    bool IsLost() const;
    bool HasPlayerDied() const { return IsWaitingToSpawnClone() || _phase == RoundPhase::CloneReturning; }
    bool IsWaitingToSpawnClone() const { return _phase == RoundPhase::AwaitingClone; }

    void StartCombat();
    void SetNotStarted() { enter(RoundPhase::Preparing); }
    /// Does not notify the clients.
    void Reset()
    {
        _phase = RoundPhase::Preparing;
        _hasWonRound = false;
    }
    /// Call it when the level is removed. Also stops preparing the next one.
    void Abandon();
    void RefreshIsLevelWon();
    void OnNoCloneLeft();

    void OnAllPlayersInStandingLift();
    void OnAnyoneInStandingLift();
    void OnLiftArrived();

    void FollowServerStarted(bool value);
    void FollowServerWon(bool value);

private:
    void enter(RoundPhase phase);
    void setWon(bool value);
    void onCharacterKilled(Character* character);
    void onMainPlayerKilled(Character& player);
    void onCloneActivated();
    Routine waitThenRefreshIsLevelWon();
    void spawnNextLevelAndMoveGarbage();
    Routine setUpNextLevel();
    void refreshArenaMusic() const;

    GameFlowManager& _game;
    RoundPhase _phase = RoundPhase::Preparing;
    /// Independent of the phase: a player's fire can win the level after the player has died, and a player can still
    /// die after winning.
    bool _hasWonRound = false;
    Running _nextLevel;
};

} // namespace tarnwick
