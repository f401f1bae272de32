#pragma once
#include "ai/humanoid/AIHabit.h"

namespace tarnwick
{

/// Presses the keys that move a robot: approaching and backing off, sidesteps, making room for allies, and the jetpack.
class AIFootwork : public AIHabit
{
public:
    using AIHabit::AIHabit;

    void OnEnabled();
    void UpdateMovement(const AIBearing& bearing);

    /// True if its target has not yet come near enough for it to move.
    bool IsWaitingForPlayerToComeNear() const;
    /// A solid obstacle, or the blade of an opponent who stands still, would stop the next stroke as well. After
    /// these calls, the robot attacks from a different place.
    void OnWeaponBounced();
    void OnStrokeParried();
    /// Stops making room for allies for a while.
    void CommitToAttack();
    /// Sets how near the robot comes to its target while it fights from a distance.
    void SetTargetDistance(float distance) { _targetDistanceToPlayer = distance; }

    void TriggerJetpackBurst() { _nextJetpack = now(); }
    /// Holds the jetpack key for this long from now; 0 releases it.
    void UseJetpackFor(float seconds);

private:
    bool CanMoveAwayFromAllies() const;
    bool TryMoveAwayFromClosestAlly(float ownRotation);
    void MoveAwayFromAlly(float angleToAlly);

    bool shouldUsePerlinMovement(float distanceToTarget) const;
    bool IsStrafing() const;
    void UpdateStrafe(float distanceToTarget);
    void scheduleNextStrafe();

    void UpdateJetpack(float relativeRotation);
    void refreshJetpackKey();

    bool isFreeToWalk() const;
    void UpdateMoveForward(const AIBearing& bearing);
    void pickTargetDistance();
    bool isBackingOff() const;
    bool ShouldBeMovingForward(float relativeRotation) const;
    bool ShouldBeMovingBack(float distanceToTargetHorizontal) const;
    void MoveForward();
    void MoveBackward();

    bool _hasPlayerReachedMoveRange = false;
    /// -1 if it is not moving back.
    double _timeMoveBackStarted = -1;
    float _targetDistanceToPlayer = 0;
    double _timeToPickNewTargetDistance = 0;

    float _horizontalPerlinProgress = 0, _verticalPerlinProgress = 0;
    float _horizantalPerlinSeed = 0, _verticalPerlinSeed = 0;
    double _startStrafe = 0;
    bool _strafeRight = false;
    float _timeLeftToStrafe = 0;

    void watchOpponent();
    void stepAside(double duration);
    float getRoomForWeapon() const;
    Vector3 _placeOfOpponent;
    double _opponentStandsSince = 0;
    bool _stepsRight = false;
    double _timeToStopSteppingAside = -1000, _timeOfBounce = -1000;

    double _nextJetpack = 0, _timeToStopjetpacking = 0;

    Ref<Character> _closestAlly;
    double _timeToRefreshClosestAlly = 0;
    double _timeToStopMovingAwayFromClosestAlly = 0, _timeToStartMovingAwayFromClosestAlly = 0;
};

} // namespace tarnwick
