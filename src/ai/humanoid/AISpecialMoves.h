#pragma once
#include "ai/humanoid/AIHabit.h"
#include "net/schema/UpgradeType.h"

namespace tarnwick
{

/// Controls abilities and jumps: flames, the laser, summoning, occasional hops, bombs, and the leap away from them.
class AISpecialMoves : public AIHabit
{
public:
    using AIHabit::AIHabit;

    void OnEnabled();
    void UpdateAbilities();
    void UpdateJumps();

    bool IsBreathingFire() const;
    bool IsUsingSpecialAbility() const;
    /// True if its current action cannot be performed while walking.
    bool NeedsToStand() const;
    void DelayFlameBreath(float seconds) { _timeToStartNextFlameBreath += seconds; }

private:
    bool IsStillEnergyLasering() const;
    bool isSummoning() const;
    bool isBusyWithHighJump() const;
    bool CanUseSpecialAbility() const;
    /// Returns false while it still has to cycle through its abilities.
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
