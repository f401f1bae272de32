/*
 * Swaps the vector to the robot's goal for one to an intermediate place, or hands it back when no
 * detour applies. Jump pads, kicks into hazards and paths each keep their own state between calls.
 * The flags they leave behind tell AIFootwork when to keep walking and when to stand.
 */
#include "ai/humanoid/AIRoute.h"
#include "ai/AISwordsmanController.h"
#include "ai/paths/PathfindingManager.h"
#include "engine/navigation/NavigationMesh.h"
#include "flow/GameModeManager.h"
#include "flow/LevelHazard.h"
#include "flow/LevelManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

// --- Jump pads ---

Vector3 AIRoute::TryUpdateJumpPadTarget(const Vector3& positionDiff)
{
    if (_ai.SeekJumpPadIfPlayerAbove <= 0 || positionDiff.Y <= _ai.SeekJumpPadIfPlayerAbove ||
        now() <= _cooldownBeforeSeekingAnotherJumpPad || !GameModeManager::UsesJumpPadRule())
    {
        _targetJumpPad = nullptr;
        return positionDiff;
    }
    // Waits first: a target that has only jumped is back on the ground before the robot turns away.
    if (!_targetJumpPad)
        _timeToStartNavigatingToJumpPad = now() + 2;
    // Without a pad it searches in every call, and each of these calls pushes the start back, so
    // the two seconds count from when a pad is found. Switching to another pad later does not
    // restart them.
    if (!_targetJumpPad || now() > _timeToRefreshClosestJumpPad)
        RefreshClosestJumpPad();
    const bool headsThere = _targetJumpPad && _targetJumpPad->IsActive() && now() > _timeToStartNavigatingToJumpPad;
    return headsThere ? _targetJumpPad->Position() - _ai.Position() : positionDiff;
}

void AIRoute::RefreshClosestJumpPad()
{
    const Vector3 here = _ai.Position();
    _targetJumpPad =
        LevelManager::Instance()->GetClosestJumppadTransformsBelowY(here, here.Y + _ai.SeekJumpPadWithinYDistance);
    _timeToRefreshClosestJumpPad = now() + 2;
}

void AIRoute::OnJumpedOnJumpPad()
{
    _targetJumpPad = nullptr;
    _lastJumpPadJumpTime = now();
    _cooldownBeforeSeekingAnotherJumpPad = now() + 5;
}

// --- Hazards ---

Vector3 AIRoute::TryMoveToKickIntoHazard(const Vector3& positionDiff)
{
    // Requires an opponent. Once the opponent is up, both the detour and the waiting end.
    if (!opponent()->IsOnFloorFromKick())
    {
        _isWaitingOnPlayerToGetUp = false;
        _targetHazard = nullptr;
        return positionDiff;
    }
    if (_isWaitingOnPlayerToGetUp)
        return positionDiff;
    const Vector3 fallen = opponent()->Position();
    if (!_targetHazard)
        _targetHazard = LevelManager::Instance()->GetClosestLevelHazard(fallen);
    if (!_targetHazard)
        return positionDiff;
    // The goal lies beyond the opponent as seen from the hazard. With the hazard at 0, the
    // opponent at 10 and a kick range of 2, it is at 13; a robot at 20 gets -7.
    return fallen + (fallen - _targetHazard->Position()).Unit() * (_ai.MaxRangeToKick * 1.5f) - _ai.Position();
}

void AIRoute::StopAtKickPosition(float distanceToTarget)
{
    if (!_targetHazard || distanceToTarget > _ai.RunForwardUntilRange)
        return;
    _targetHazard = nullptr;
    _isWaitingOnPlayerToGetUp = true;
}

// --- Paths ---

Vector3 AIRoute::PathfindTowardsPosition(const Vector3& positionDiff, float distanceToTarget)
{
    _isTravelingToPathfindingNode = false;
    // Resetting keeps _forceNextNodeTarget, so a link already begun still has to be finished.
    if (distanceToTarget < _ai.PathfindingTargetArrivalDistance)
        return ResetPathInfo(), positionDiff;

    const Vector3 here = _ai.Position();
    if (!_latestPath || now() > _timeToRepath)
    {
        // The random part keeps robots from all searching for paths at the same moment.
        _timeToRepath = now() + 1 + Chance().Value();
        _currentPathIndex = 0;
        _latestPath = PathfindingManager::Instance()->GetMesh().StartPath(here, here + positionDiff);
    }
    // Until the search is done, the robot heads straight for its goal.
    if (!_latestPath->IsDone)
        return positionDiff;

    const std::vector<NavigationPath::Point>& points = _latestPath->Points;
    // Height is ignored here, and at most one point is passed per call.
    if (_currentPathIndex < points.size() &&
        (points[_currentPathIndex].Position - here).Flat().Length() < _ai.PathfindingNodeArrivalDistance)
        ++_currentPathIndex;
    if (_currentPathIndex >= points.size())
        return ResetPathInfo(), positionDiff;

    const NavigationPath::Point& next = points[_currentPathIndex];
    // Null for a point without a link, which also clears the link of the point before.
    _forceNextNodeTarget = next.LinkEnd;
    _nextPathLocation = next.Position;
    _isTravelingToPathfindingNode = true;
    return next.Position - here;
}

bool AIRoute::WithinRangeOfForceNextNodeTarget() const
{
    return _forceNextNodeTarget && Distance(_forceNextNodeTarget->Position(), _ai.Position()) <= 3;
}

void AIRoute::FinishLink()
{
    _forceNextNodeTarget = nullptr;
    ResetPathInfo();
}

void AIRoute::ResetPathInfo()
{
    _currentPathIndex = 0;
    // Without a stored path, the next call that needs one searches at once, whatever _timeToRepath
    // says.
    _latestPath = nullptr;
    _nextPathLocation = {};
}

} // namespace tarnwick
