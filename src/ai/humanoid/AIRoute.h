#pragma once
#include "ai/humanoid/AIHabit.h"

namespace tarnwick
{

class LevelHazard;
struct NavigationPath;

/// The detours of a robot: to a jump pad, around a fallen opponent, or along a path. Each function takes the vector
/// from the robot to its goal, and returns it unchanged or replaces it.
class AIRoute : public AIHabit
{
public:
    using AIHabit::AIHabit;

    // To a jump pad, if the target is high above the pad.
    Vector3 TryUpdateJumpPadTarget(const Vector3& positionDiff);
    /// Becomes true two seconds before the robot heads there.
    bool IsSeekingJumpPad() const { return _targetJumpPad; }
    void OnJumpedOnJumpPad();
    bool WasJustLaunched() const { return now() - _lastJumpPadJumpTime < 1; }

    // To the place from which a kick sends the opponent into a hazard.
    Vector3 TryMoveToKickIntoHazard(const Vector3& positionDiff);
    void StopAtKickPosition(float distanceToTarget);
    bool IsWaitingOnPlayerToGetUp() const { return _isWaitingOnPlayerToGetUp; }

    // Along a path.
    Vector3 PathfindTowardsPosition(const Vector3& positionDiff, float distanceToTarget);
    /// Call this in every tick in which it does not follow a path.
    void LeavePath() { _isTravelingToPathfindingNode = false; }
    bool IsTravelingToPathfindingNode() const { return _isTravelingToPathfindingNode; }
    /// The end of a link, which it has to reach before it does anything else. May be null.
    Object* GetForceNextNodeTarget() const { return _forceNextNodeTarget; }
    bool WithinRangeOfForceNextNodeTarget() const;
    void FinishLink();
    /// May be null.
    const NavigationPath* GetPath() const { return _latestPath.get(); }
    const Vector3& GetNextPathLocation() const { return _nextPathLocation; }

private:
    void RefreshClosestJumpPad();
    void ResetPathInfo();

    Ref<Object> _targetJumpPad;
    double _cooldownBeforeSeekingAnotherJumpPad = 0, _lastJumpPadJumpTime = -1;
    double _timeToRefreshClosestJumpPad = 0, _timeToStartNavigatingToJumpPad = 0;

    Ref<LevelHazard> _targetHazard;
    bool _isWaitingOnPlayerToGetUp = false;

    std::shared_ptr<const NavigationPath> _latestPath;
    size_t _currentPathIndex = 0;
    double _timeToRepath = 0;
    Vector3 _nextPathLocation;
    bool _isTravelingToPathfindingNode = false;
    Ref<Object> _forceNextNodeTarget;
};

} // namespace tarnwick
