#pragma once
#include "engine/world/Callback.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Moves its object to a position in a straight line, calls back and removes itself. If no time is given, the object is
/// there in the next frame.
class SimplePositionMover : public Component
{
public:
    void StartMoving(const Vector3& newPosition, float totalTime, Callback<> completeCallback = {});
    /// Arrives at once.
    void Finish();
    void OnFrame() override;

private:
    Vector3 _moveSpeed, _newPosition;
    float _timeElapsed = 0, _totalTime = 0;
    Callback<> _completeCallback;
    bool _isMoving = false;
};

/// Moves its object through a list of world positions at constant speed, then removes itself. If no time is given, the
/// object is at the last position immediately.
class LinearWaypointMover : public Component
{
public:
    void StartMoving(std::vector<Vector3> wayPoints, float totalMoveTime);
    void OnFrame() override;

private:
    void prepareLeg();

    std::vector<Vector3> _waypoints;
    size_t _targetWayPointIndex = 0;
    float _moveSpeed = 0, _timeToNextWayPoint = 0;
    Vector3 _moveDirection;
};

} // namespace tarnwick
