#pragma once
#include "ai/humanoid/AIHabit.h"

namespace tarnwick
{

/// Chooses the weapon, and controls strokes, arrows and kicks.
class AIAttacks : public AIHabit
{
public:
    using AIHabit::AIHabit;

    void OnEnabled();
    void UpdateWeaponBasedOnDistanceAndTimer(float distanceToTarget);
    void MeleeUpdateAttack(float distanceToTarget);

    // The bow.
    void BowUpdateAttack(float distanceToTarget, float relativeRotation);
    /// A robot that helps a player puts its arrow away while that player is in the line of fire.
    void LowerBowForPlayer();
    /// The offset from the target at which it aims this shot.
    const Vector3& GetAimOffset() const { return _aimOffset; }
    /// Measures the velocity of the opponent from time to time.
    void TryMeasureTargetVelocity();
    /// Extends the vector to where the opponent will be when an arrow arrives.
    Vector3 AddPredictiveLead(const Vector3& positionDiff) const;

    // Kicks.
    void UpdateKick(float distanceToTarget, float relativeRotation);
    void KickForDriveBy();
    /// True if its next kick attempt is due within `seconds`, or was due less than that long ago.
    bool IsKickWithin(float seconds) const { return std::abs(_nextKickAttempt - now()) < seconds; }

private:
    bool CanUseMainAttack() const;
    bool ShouldUseMainAttack(float distanceToTarget) const;
    void StartAttacking(float distanceToTarget);
    /// True if it helps a player who is in front of it, closer than `reach`, and less than `width` to the side.
    bool isPlayerInTheWay(float reach, float width) const;

    void onBowEnable();
    void pickAim();
    bool isPlayerInLineOfFire() const;
    void startDrawingBow();
    void rollArrow();

    void ScheduleNextKick();
    bool IsTimeToKick() const;
    bool ShouldKickPlayer(float distanceToTarget) const;
    bool TryKickPlayer(float relativeRotation);

    double _nextAttack = 0;
    // -1 means never.
    double _nextKickAttempt = -1, _nextAttackKeyUp = -1, _timeToSwitchBackToBow = -1;

    Vector3 _aimOffset, _randomAimErrorAppliedToThisAim;
    double _lastAimTime = 0;
    /// Empty before the first measurement.
    std::optional<Vector3> _lastPlayerPosition;
    Vector3 _estimatedPlayerVelocity;
    float _scrollSpeed = 0;
    double _timeToRefreshScrollSpeed = 0;
};

} // namespace tarnwick
