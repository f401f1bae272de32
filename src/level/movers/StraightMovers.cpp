#include "level/movers/StraightMovers.h"
#include "engine/world/App.h"

namespace tarnwick
{

void SimplePositionMover::StartMoving(const Vector3& newPosition, float totalTime, Callback<> completeCallback)
{
    _timeElapsed = 0;
    _totalTime = totalTime;
    _newPosition = newPosition;
    _completeCallback = std::move(completeCallback);
    _moveSpeed = totalTime > 0 ? (newPosition - Position()) / totalTime : Vector3();
    _isMoving = true;
}

void SimplePositionMover::OnFrame()
{
    if (!_isMoving)
        return;
    _timeElapsed += Time().Delta;
    if (_timeElapsed <= _totalTime)
        return Self().SetPosition(Position() + _moveSpeed * Time().Delta);
    Finish();
}

void SimplePositionMover::Finish()
{
    if (!std::exchange(_isMoving, false))
        return;
    Self().SetPosition(_newPosition);
    Destroy();
    _completeCallback();
}

void LinearWaypointMover::StartMoving(std::vector<Vector3> wayPoints, float totalMoveTime)
{
    float length = 0;
    Vector3 last = Position();
    for (const Vector3& point : wayPoints)
        length += Distance(std::exchange(last, point), point);
    _waypoints.clear();
    _targetWayPointIndex = 0;
    if (!(totalMoveTime > 0) || length == 0)
    {
        Self().SetPosition(last);
        return Destroy();
    }
    _waypoints = std::move(wayPoints);
    _moveSpeed = length / totalMoveTime;
    prepareLeg();
}

void LinearWaypointMover::prepareLeg()
{
    const Vector3 way = _waypoints[_targetWayPointIndex] - Position();
    _timeToNextWayPoint = way.Length() / _moveSpeed;
    _moveDirection = way.Unit();
}

void LinearWaypointMover::OnFrame()
{
    if (_targetWayPointIndex >= _waypoints.size())
        return;
    if (_timeToNextWayPoint > 0)
    {
        _timeToNextWayPoint -= Time().Delta;
        return Self().SetPosition(Position() + _moveDirection * (_moveSpeed * Time().Delta));
    }
    Self().SetPosition(_waypoints[_targetWayPointIndex++]);
    if (_targetWayPointIndex < _waypoints.size())
        prepareLeg();
    else
        Destroy();
}

} // namespace tarnwick
