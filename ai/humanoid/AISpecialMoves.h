#pragma once
#include "ai/humanoid/AIHabit.h"
#include "net/schema/UpgradeType.h"

namespace tarnwick
{

/// Abilities and jumps: flames, the laser, summoning, a hop now and then, bombs and the leap away from them.
class AISpecialMoves : public AIHabit
{
public:
    using AIHabit::AIHabit;

    void OnEnabled();
    void UpdateAbilities();
    void UpdateJumps();

    bool IsBreathingFire() const;
    bool IsUsingSpecialAbility() const;
    /// What it is doing cannot be done walking.
    bool NeedsToStand() const;
    void DelayFlameBreath(float seconds) { _timeToStartNextFlameBreath += seconds; }

private:
    bool IsStillEnergyLasering() const;
    bool isSummoning() const;
    bool isBusyWithHighJump() const;
    bool CanUseSpecialAbility() const;
    /// False while it has to leaf through its abilities first.
    bool tryUse(UpgradeType ability);
    void updateFlameBreath();
    bool CanJump() const;
    void dropBombs();
    void StartHighJump();

    double _timeToStartNextFlameBreath = 0, _timeToStopCurrentFlameBreath = 0;
    double _timeToStartNextEnergyLaser = 0, _timeToAllowNextSpecialAttack = 0, _nextSummonAllyTime = 0;
    double _nextJump = 0, _nextHighJumpBombSequence = 0;
    bool _isHighJumpPreparing = false;
};

} // namespace tarnwick
