#pragma once
#include "ai/humanoid/AIHabit.h"

namespace tarnwick
{

/// The choice of a weapon, strokes, arrows and kicks.
class AIAttacks : public AIHabit
{
public:
    using AIHabit::AIHabit;

    void OnEnabled();
    void UpdateWeaponBasedOnDistanceAndTimer(float distanceToTarget);
    void MeleeUpdateAttack(float distanceToTarget);

    // The bow.
    void BowUpdateAttack(float distanceToTarget, float relativeRotation);
    /// How far from its target it aims this shot.
    const Vector3& GetAimOffset() const { return _aimOffset; }
    /// Now and then it looks how fast its opponent moves.
    void TryMeasureTargetVelocity();
    /// The way to where the opponent will be when an arrow gets there.
    Vector3 AddPredictiveLead(const Vector3& positionDiff) const;

    // Kicks.
    void UpdateKick(float distanceToTarget, float relativeRotation);
    void KickForDriveBy();
    /// It means to kick in less than so many seconds, or did so long ago.
    bool IsKickWithin(float seconds) const { return std::abs(_nextKickAttempt - now()) < seconds; }

private:
    bool CanUseMainAttack() const;
    bool ShouldUseMainAttack(float distanceToTarget) const;
    void StartAttacking(float distanceToTarget);

    void onBowEnable();
    void pickAim();
    void startDrawingBow();
    void rollArrow();

    void ScheduleNextKick();
    bool IsTimeToKick() const;
    bool ShouldKickPlayer(float distanceToTarget) const;
    bool TryKickPlayer(float relativeRotation);

    double _nextAttack = 0;
    // Each of these is -1 for never.
    double _nextKickAttempt = -1, _nextAttackKeyUp = -1, _timeToSwitchBackToBow = -1;

    Vector3 _aimOffset, _randomAimErrorAppliedToThisAim;
    double _lastAimTime = 0;
    /// None before the first measurement.
    std::optional<Vector3> _lastPlayerPosition;
    Vector3 _estimatedPlayerVelocity;
    float _scrollSpeed = 0;
    double _timeToRefreshScrollSpeed = 0;
};

} // namespace tarnwick
