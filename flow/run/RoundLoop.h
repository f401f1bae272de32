#pragma once
#include "engine/world/Routine.h"

namespace tarnwick
{

class Character;
class GameFlowManager;

enum class RoundPhase
{
    /// The players are below the arena, or on their way up.
    Preparing,
    Fighting,
    /// The player has died, and the next clone is not awake yet.
    AwaitingClone,
    /// It is awake, and goes back to the arena as it was left.
    CloneReturning
};

/// A run goes round: up in the lift, a fight, a victory, down, the next level. This keeps where it stands, and moves it
/// on when the lift or a death says so. The server decides; the clients of a co-op run follow.
class RoundLoop
{
public:
    explicit RoundLoop(GameFlowManager& game) : _game(game) {}
    /// From now on it hears of deaths.
    void Listen();

    bool HasStarted() const { return _phase == RoundPhase::Fighting; }
    bool IsWon() const { return _hasWonRound; }
    bool IsLost() const;
    bool HasPlayerDied() const { return IsWaitingToSpawnClone() || _phase == RoundPhase::CloneReturning; }
    bool IsWaitingToSpawnClone() const { return _phase == RoundPhase::AwaitingClone; }

    void StartCombat();
    void SetNotStarted() { enter(RoundPhase::Preparing); }
    /// Without a word to the clients.
    void Reset()
    {
        _phase = RoundPhase::Preparing;
        _hasWonRound = false;
    }
    /// The level goes, and with it a next one that is being set up.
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
    /// In any phase: the fire that a player has laid may win the level after his death, and he may die of it later.
    bool _hasWonRound = false;
    Running _nextLevel;
};

} // namespace tarnwick
