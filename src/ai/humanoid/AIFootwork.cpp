/*
 * Turns a bearing into pressed keys, once per update. UpdateMovement releases the direction keys,
 * then lets the more urgent moves go first: waiting for the target, making room for an ally and
 * stepping aside can each end the update early; otherwise strafing, the jetpack and forward
 * movement add their keys together. What lasts longer than one update is kept in timers, which
 * calls such as OnWeaponBounced and CommitToAttack set and the next update reads. OnEnabled has to
 * run first, as it draws the initial waits and the noise seeds.
 */
#include "ai/humanoid/AIFootwork.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "core/util/PhysicsManager.h"
#include "engine/base/Noise.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "twitch/TwitchEnemySpawnManager.h"

namespace tarnwick
{

void AIFootwork::OnEnabled()
{
    _nextJetpack = after(_ai.WaitbetweenJetpacks);
    pickTargetDistance();
    scheduleNextStrafe();
    // Separate seeds keep the sideways and the forward noise independent of each other.
    _horizantalPerlinSeed = Chance().Value();
    _verticalPerlinSeed = Chance().Value();
}

bool AIFootwork::IsWaitingForPlayerToComeNear() const
{
    // A range of 0 or less turns the waiting off. Once the target has come near, the robot does
    // not wait again, even if the target retreats.
    return _ai.PlayerRangeToStartMove > 0 && !_hasPlayerReachedMoveRange;
}

void AIFootwork::UpdateMovement(const AIBearing& bearing)
{
    FirstPersonMover& self = robot();
    // The branches below only press direction keys, so without this, nothing would end a direction
    // chosen in an earlier update.
    self.SetUpKeyDown(false);
    self.SetDownKeyDown(false);
    self.SetLeftKeyDown(false);
    self.SetRightKeyDown(false);
    watchOpponent();
    if (IsWaitingForPlayerToComeNear())
    {
        if (bearing.DistanceToTarget > _ai.PlayerRangeToStartMove)
            return;
        _hasPlayerReachedMoveRange = true;
    }
    // CommitToAttack stretches this window: with a retreat over at 10 and a commitment of 3
    // seconds made at 12, the robot ignores its allies until 15. A retreat that is still running
    // is not cut short, because the first comparison fails.
    const bool staysBesideAllies =
        now() > _timeToStopMovingAwayFromClosestAlly && now() <= _timeToStartMovingAwayFromClosestAlly;
    if (!staysBesideAllies && CanMoveAwayFromAllies() && TryMoveAwayFromClosestAlly(bearing.OwnRotation))
        return;

    if (now() < _timeToStopSteppingAside)
    {
        // After a bounce it also backs away to gain room for the blade. After a parry without a
        // recent bounce, the room is 0 and it only goes sideways.
        self.SetDownKeyDown(getRoomForWeapon() > 0);
        return _stepsRight ? self.SetRightKeyDown(true) : self.SetLeftKeyDown(true);
    }
    if (self.IsRidingOtherCharacter())
        DeltaAngle(bearing.OwnRotation, bearing.RotationToTarget) > 0 ? self.SetRightKeyDown(true)
                                                                      : self.SetLeftKeyDown(true);
    if (!_ai.IsMovingTowardsNonEnemy())
        UpdateStrafe(bearing.DistanceToTarget);
    UpdateJetpack(bearing.RelativeRotation);
    UpdateMoveForward(bearing);
    // Comes last, so that the forward key for this update is decided before the kick position
    // counts as reached.
    route().StopAtKickPosition(bearing.DistanceToTarget);
}

// --- Making room ---

void AIFootwork::CommitToAttack() { _timeToStartMovingAwayFromClosestAlly = now() + _ai.TimeToCommitToAttacks; }

bool AIFootwork::CanMoveAwayFromAllies() const
{
    return _ai.KeepDistanceFromAllies > 0 && !robot().IsRidingOtherCharacter();
}

bool AIFootwork::TryMoveAwayFromClosestAlly(float ownRotation)
{
    // The search runs only at intervals. The remembered ally may die in between, hence the check
    // that follows.
    if (now() > _timeToRefreshClosestAlly)
    {
        _closestAlly = CharacterTracker::Instance()->GetClosestLivingAllyTo(robot());
        _timeToRefreshClosestAlly = now() + _ai.ClosestAllyRefreshInterval;
    }
    if (!_closestAlly || !_closestAlly->IsAlive())
        return false;
    const Vector3 offset = _closestAlly->Position() - _ai.Position();
    // A new retreat starts only after the previous one. Begun at 20 with a duration of 1, it lasts
    // until 21, and the next can begin after 21.5.
    if (now() > _timeToStopMovingAwayFromClosestAlly && offset.Length() < _ai.KeepDistanceFromAllies)
    {
        _timeToStopMovingAwayFromClosestAlly = now() + _ai.ClosestAllyMoveAwayDuration;
        _timeToStartMovingAwayFromClosestAlly = _timeToStopMovingAwayFromClosestAlly + 0.5;
    }
    if (now() >= _timeToStopMovingAwayFromClosestAlly || _ai.IsMovingTowardsNonEnemy())
        return false;
    MoveAwayFromAlly(DeltaAngle(ownRotation, YawOf(offset)));
    return true;
}

void AIFootwork::MoveAwayFromAlly(float angleToAlly)
{
    // The key depends on where the ally is as seen by the robot: at 90 degrees, to its right, it
    // goes left; at 10 it goes back; at 150 it goes forward. Between 20 and 30 degrees it presses
    // nothing.
    const float off = std::abs(angleToAlly);
    if (off > 30 && off < 120)
        angleToAlly > 0 ? robot().SetLeftKeyDown(true) : robot().SetRightKeyDown(true);
    else if (off < 20)
        robot().SetDownKeyDown(true);
    else if (off > 120)
        robot().SetUpKeyDown(true);
}

// --- To the side ---

bool AIFootwork::shouldUsePerlinMovement(float distanceToTarget) const
{
    return distanceToTarget < _ai.DistanceForPerlinMovement && !attacks().IsKickWithin(_ai.PerlinBufferAroundKicks);
}

bool AIFootwork::IsStrafing() const
{
    // These conditions suspend a strafe rather than cancel it, since _timeLeftToStrafe runs down
    // only while they hold.
    return _ai.AllowStrafing && now() > _startStrafe && !specialMoves().IsUsingSpecialAbility() &&
           !driveBy().IsCharging() && !robot().IsKicking() && !robot().IsRidingOtherCharacter() &&
           !(_ai.UsePathfinding && _ai.IsBattlingSomeoneHighUp());
}

void AIFootwork::UpdateStrafe(float distanceToTarget)
{
    if (shouldUsePerlinMovement(distanceToTarget))
    {
        _horizontalPerlinProgress += Time().Step * _ai.PerlinSpeedMultiplier;
        // Sways evenly to both sides: noise of 0 gives 5, 0.5 gives 0 and 1 gives -5.
        robot().SetHorizontalMovement((1 - 2 * Noise(_horizontalPerlinProgress, _horizantalPerlinSeed)) * 5);
    }
    else if (IsStrafing())
    {
        _strafeRight ? robot().SetRightKeyDown(true) : robot().SetLeftKeyDown(true);
        if (_timeLeftToStrafe < 0)
            scheduleNextStrafe();
        else
            _timeLeftToStrafe -= Time().Step;
    }
}

void AIFootwork::scheduleNextStrafe()
{
    _startStrafe = after(_ai.WaitbetweenStrafes);
    _strafeRight = Chance().Int(0, 2) == 0;
    _timeLeftToStrafe = _ai.StrafeDuration.GetRandomValue();
}

void AIFootwork::OnWeaponBounced()
{
    constexpr double duration = 0.4;
    stepAside(duration);
    _timeOfBounce = now();
}

void AIFootwork::OnStrokeParried()
{
    constexpr double still = 2, duration = 0.9;
    // An opponent who has moved within the last two seconds changes the angle of the next stroke
    // without any sidestep.
    if (now() - _opponentStandsSince > still)
        stepAside(duration);
}

void AIFootwork::watchOpponent()
{
    // The stored place changes only after a move of at least 1, so small shifts are ignored, but
    // slow drifting adds up and counts in the end.
    constexpr float step = 1;
    if (!opponent() || Distance(opponent()->Position(), _placeOfOpponent) < step)
        return;
    _placeOfOpponent = opponent()->Position();
    _opponentStandsSince = now();
}

/// Steps away from the opponent's weapon hand at first, then keeps circling in the same direction unless something is
/// in the way.
void AIFootwork::stepAside(double duration)
{
    constexpr float waist = 2, room = 3;
    // Chooses a side afresh only if the opponent has moved since the last sidestep ended. Facing
    // an opponent from the front, the robot has the opponent's right hand on its left, so it goes
    // right; from behind, it goes left.
    if (opponent() && _opponentStandsSince >= _timeToStopSteppingAside)
        _stepsRight = Dot(_ai.Position() - opponent()->Position(), opponent()->Forward()) > 0;
    const Vector3 right = _ai.Right();
    if (PhysicsManager::FindWallOrFloor(
            Cast::Along(_ai.Position() + Vector3::Up() * waist, _stepsRight ? right : -right, room)))
        _stepsRight = !_stepsRight;
    _timeToStopSteppingAside = now() + duration;
}

/// Returns the extra distance to keep from the opponent after a bounce. At close range, the blade reaches far past the
/// opponent, where an obstacle would stop it again. The opponent still has to be within reach.
float AIFootwork::getRoomForWeapon() const
{
    constexpr double seconds = 4.4;
    constexpr float most = 1.6f, fromFeetToChest = 0.7f;
    // Applies for 4.4 seconds after a bounce, and beyond that until the opponent moves. With an
    // attack range of 5 and a stopping range of 3, the room is 5 - 3 - 0.7 = 1.3, so the robot
    // stops at 4.3. Larger results are capped at 1.6, negative ones become 0.
    return _opponentStandsSince < _timeOfBounce || now() < _timeOfBounce + seconds
               ? std::clamp(_ai.MaxRangeToAttack - _ai.RunForwardUntilRange - fromFeetToChest, 0.0f, most)
               : 0;
}

// --- The jetpack ---

void AIFootwork::UpdateJetpack(float relativeRotation)
{
    if (_ai.StopJetpackingOncePastTarget && robot().IsJetpackEngaged() && std::abs(relativeRotation) < 90)
        _timeToStopjetpacking = now();
    // Puts off the next burst again in every update while the opponent is down, so that no new
    // burst disturbs the approach to the kick.
    if (_ai.TryToKickIntoHazards && opponent() && opponent()->IsOnFloorFromKick())
        _nextJetpack = after(_ai.WaitbetweenJetpacks);
    // A maximum duration of 0 turns bursts off. The wait counts from the start of a burst, not
    // from its end.
    if (_ai.JetpackDuration.Max > 0 && now() > _nextJetpack && !_ai.IsMovingTowardsNonEnemy())
    {
        _nextJetpack = after(_ai.WaitbetweenJetpacks);
        _timeToStopjetpacking = after(_ai.JetpackDuration);
    }
    refreshJetpackKey();
}

void AIFootwork::UseJetpackFor(float seconds)
{
    // With 0 seconds, now() is no longer below the limit, so the refresh releases the key at once.
    _timeToStopjetpacking = now() + seconds;
    refreshJetpackKey();
}

void AIFootwork::refreshJetpackKey()
{
    robot().SetJetPackKeyHeld(now() < _timeToStopjetpacking && !_ai.IsMovingTowardsNonEnemy() &&
                              !GameFlowManager::Instance()->HasWonRound());
}

// --- Forward and back ---

bool AIFootwork::isFreeToWalk() const
{
    return !specialMoves().NeedsToStand() && !GameFlowManager::Instance()->HasWonRound();
}

void AIFootwork::UpdateMoveForward(const AIBearing& bearing)
{
    FirstPersonMover& self = robot();
    if (!_ai.AllowMovingTowardsPlayer)
    {
        // Viewers would get bored if only motionless archers were left.
        _ai.AllowMovingTowardsPlayer = GameModeManager::IsTwitchMode() &&
                                       CharacterTracker::Instance()->OnlyEnemiesOfTypeRemains(EnemyType::Bowman1) &&
                                       !TwitchEnemySpawnManager::Instance()->IsWaitingToSpawnEnemies();
        // Even if walking has just been allowed, it begins with the next update.
        return;
    }
    if (!isFreeToWalk())
        return;

    if ((_ai.IsUsingBow() || _ai.DontRequireBowForTargetDistance) && !specialMoves().IsBreathingFire())
    {
        // The buffer prevents constant starting and stopping: with a target distance of 10 and a
        // buffer of 2, it walks only beyond 12. Any closer, it holds its ground.
        if (_targetDistanceToPlayer + _ai.TargetDistanceBuffer < bearing.DistanceToTarget)
            self.SetUpKeyDown(true);
        if (now() > _timeToPickNewTargetDistance)
            pickTargetDistance();
    }
    else if (!ShouldBeMovingForward(bearing.RelativeRotation))
    {
        if (ShouldBeMovingBack(bearing.DistanceToTargetHorizontal))
            MoveBackward();
        else
            _timeMoveBackStarted = -1;
    }
    else if (shouldUsePerlinMovement(bearing.DistanceToTarget))
    {
        _verticalPerlinProgress += Time().Step * _ai.PerlinSpeedMultiplier;
        // Unlike the sideways noise, this leans forward: 0 gives 5, 0.5 gives 1.25 and 1 gives
        // -2.5.
        self.SetVerticalMovement((1 - 1.5f * Noise(_verticalPerlinProgress, _verticalPerlinSeed)) * 5);
    }
    else
        MoveForward();
}

void AIFootwork::pickTargetDistance()
{
    _targetDistanceToPlayer = _ai.TargetDistanceToPlayer.GetRandomValue();
    _timeToPickNewTargetDistance = after(_ai.TimeToStayAtTargetDistance);
}

// Keeps a step back going for 0.7 seconds, so that the robot does not flip between forward and
// back at the edge of a range.
bool AIFootwork::isBackingOff() const { return now() - _timeMoveBackStarted < 0.7; }

bool AIFootwork::ShouldBeMovingForward(float relativeRotation) const
{
    // The order sets the priorities: an unfinished step back outranks a kick or charge, which
    // outranks waiting for a fallen opponent. Detours come before plain distance.
    if (isBackingOff())
        return false;
    if (robot().IsKicking() || driveBy().IsCharging())
        return true;
    if (route().IsWaitingOnPlayerToGetUp())
        return false;
    const bool crossesLink = route().GetForceNextNodeTarget();
    if ((_ai.HasOverrideMoveTarget() && _ai.DistanceToOverrideMoveTarget() > 3) ||
        (route().IsSeekingJumpPad() && std::abs(relativeRotation) < 50) ||
        (crossesLink && !route().WithinRangeOfForceNextNodeTarget()))
        return true;
    if (!_ai.IsFollowingAlly())
        return _ai.DistanceToEnemy() > _ai.RunForwardUntilRange + getRoomForWeapon();
    // Near the end of a link or an override target, a follower stands instead of walking on to its
    // ally.
    return !crossesLink && !_ai.HasOverrideMoveTarget() && _ai.DistanceToAlly() > _ai.AllyFollowDistance;
}

bool AIFootwork::ShouldBeMovingBack(float distanceToTargetHorizontal) const
{
    // A step back begins only against an opponent other than the main player.
    return isBackingOff() ||
           (opponent() && !opponent()->IsMainPlayer() && distanceToTargetHorizontal <= _ai.MoveBackDistance);
}

void AIFootwork::MoveForward()
{
    robot().SetUpKeyDown(true);
    _timeMoveBackStarted = -1;
}

void AIFootwork::MoveBackward()
{
    // Keeps the first start time, so that further calls do not prolong the 0.7 seconds.
    if (_timeMoveBackStarted <= 0)
        _timeMoveBackStarted = now();
    robot().SetDownKeyDown(true);
}

} // namespace tarnwick
