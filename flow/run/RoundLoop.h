#pragma once
#include "engine/world/Routine.h"

namespace tarnwick
{

class Character;
class GameFlowManager;

/// A run goes round: up in the lift, a fight, a victory, down, the next level. This keeps where it stands, and moves it
/// on when the lift or a death says so. The server decides; the clients of a co-op run follow its flags.
class RoundLoop
{
public:
    explicit RoundLoop(GameFlowManager& game) : _game(game) {}
    /// From now on it hears of deaths.
    void Listen();

    bool HasStarted() const { return _hasRoundStarted; }
    bool IsWon() const { return _hasWonRound; }
    bool IsLost() const;
    bool HasPlayerDied() const { return _hasPlayerDied; }
    bool IsWaitingToSpawnClone() const { return _isWaitingToSpawnClone; }

    void StartCombat();
    void SetNotStarted() { setStarted(false); }
    void ResetFlags() { _hasPlayerDied = _hasRoundStarted = _hasWonRound = false; }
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
    void setStarted(bool value);
    void setWon(bool value);
    void onCharacterKilled(Character* character);
    void onMainPlayerKilled(Character& player);
    void onCloneActivated();
    Routine waitThenRefreshIsLevelWon();
    void spawnNextLevelAndMoveGarbage();
    Routine setUpNextLevel();
    void refreshArenaMusic() const;

    GameFlowManager& _game;
    bool _hasRoundStarted = false, _hasWonRound = false, _hasPlayerDied = false, _isWaitingToSpawnClone = false;
    Running _nextLevel;
};

} // namespace tarnwick
