#include "ai/AISwordsmanController.h"
#include "ai/WeaponAITuningManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerInputController.h"

namespace tarnwick
{

// --- Lifecycle ---

void AISwordsmanController::OnEnabled()
{
    AIController::OnEnabled();
    _firstPersonMover = Find<FirstPersonMover>();
    _attacks.OnEnabled();
    _specialMoves.OnEnabled();
    _driveBy.OnEnabled();
    _footwork.OnEnabled();
}

void AISwordsmanController::OnDisabled()
{
    AIController::OnDisabled();
    // A robot that is being destroyed must not equip anything any more.
    if (!_firstPersonMover || IsDoomed())
        return;
    FirstPersonMover& robot = *_firstPersonMover;
    if (robot.GetEquippedWeaponType() == WeaponType::None || EquippedWeapon == WeaponType::None)
        robot.SetEquippedWeaponType(WeaponType::Bow, true);
    else if (!Find<PlayerInputController>())
        robot.SetEquippedWeaponType(EquippedWeapon, true);
    robot.SetUseAbilityButtonHeld(false);
    robot.SetScrollWheelDelta(0); // otherwise, its arrows would turn on and on for a player who takes it over
}

void AISwordsmanController::OnWeaponSwitchedTo(WeaponType)
{
    WeaponAITuningManager::Instance()->UpdateConfigForCurrentWeapon(*this);
}

// --- Queries ---

bool AISwordsmanController::IsFollowingAlly() const
{
    return _followAllyCharacter || _overrideMoveTarget || _route.GetForceNextNodeTarget();
}

bool AISwordsmanController::IsUsingBow() const
{
    return _firstPersonMover->HaveBowEquiped() && !IsMovingTowardsNonEnemy();
}

bool AISwordsmanController::IsBattlingSomeoneHighUp() const
{
    return _targetOpponentTransform && std::abs(_targetOpponentTransform->Position().Y - Position().Y) > 5;
}

float AISwordsmanController::distanceTo(const Object* object) const
{
    return object ? Distance(object->Position(), Position()) : std::numeric_limits<float>::max();
}

// --- Decision ---

void AISwordsmanController::OnPhysicsStep()
{
    FirstPersonMover& robot = *_firstPersonMover;
    if (isTimeStandingStill() || !robot.IsAlive())
        return;
    refreshTargetCharacterOnOpposingTeam();
    const bool following = IsFollowingAlly();
    if ((!_targetOpponentCharacter && !following) || robot.IsDetached())
        return;
    if (robot.HasFallenDown() && !robot.IsAnyMovementKeyDown())
        return getUp();
    _attacks.TryMeasureTargetVelocity();
    if (_route.WithinRangeOfForceNextNodeTarget())
        return _route.FinishLink();

    const AIBearing bearing = takeBearing(findWayToTarget(following));
    _attacks.UpdateWeaponBasedOnDistanceAndTimer(bearing.DistanceToTarget);
    _footwork.UpdateMovement(bearing);
    const float relativeRotation = _driveBy.TryDisengage(bearing);
    UpdateRotationTowardsTarget(relativeRotation);
    UpdateVerticalRotationTowardsTarget();

    _attacks.LowerBowForPlayer();
    if (following || _route.IsTravelingToPathfindingNode())
    {
        robot.SetAttackKeyDown(false);
        robot.SetUseAbilityButtonHeld(false);
        return;
    }
    if (!IsMovingTowardsNonEnemy())
    {
        _attacks.UpdateKick(bearing.DistanceToTarget, relativeRotation);
        if (IsUsingBow())
            _attacks.BowUpdateAttack(bearing.DistanceToTarget, relativeRotation);
        else
            _attacks.MeleeUpdateAttack(bearing.DistanceToTarget);
        _specialMoves.UpdateAbilities();
    }
    _specialMoves.UpdateJumps();
}

void AISwordsmanController::getUp()
{
    const std::pair<bool, void (Character::*)(bool)> rolls[] = {{GetUpForward, &Character::SetUpKeyDown},
                                                                {GetUpBack, &Character::SetDownKeyDown},
                                                                {GetUpRight, &Character::SetRightKeyDown},
                                                                {GetUpLeft, &Character::SetLeftKeyDown}};
    if (const auto& [isAllowed, press] = Chance().Pick(rolls); isAllowed)
        ((*_character).*press)(true);
}

Vector3 AISwordsmanController::findWayToTarget(bool following)
{
    const Object* place = _route.GetForceNextNodeTarget();
    if (!place)
        place = _overrideMoveTarget ? _overrideMoveTarget : _followAllyTransform;
    const Vector3 target = place ? place->Position() : _targetOpponentCharacter->GetPositionForAIToAimAt(IsUsingBow());

    Vector3 positionDiff = target + _attacks.GetAimOffset() - Position();
    positionDiff = _route.TryUpdateJumpPadTarget(positionDiff);
    positionDiff = _driveBy.TryCharge(positionDiff);
    if (!following && TryToKickIntoHazards && !_driveBy.IsCharging())
        positionDiff = _route.TryMoveToKickIntoHazard(positionDiff);
    return _attacks.AddPredictiveLead(positionDiff);
}

AIBearing AISwordsmanController::takeBearing(Vector3 positionDiff)
{
    AIBearing bearing{positionDiff.Length(), positionDiff.Flat().Length()};
    if (UsePathfinding && AllowMovingTowardsPlayer && GameModeManager::UsesPathfinding() &&
        !_route.GetForceNextNodeTarget())
        positionDiff = _route.PathfindTowardsPosition(positionDiff, bearing.DistanceToTarget);
    else
        _route.LeavePath();
    const FirstPersonMover& robot = *_firstPersonMover;
    bearing.RotationToTarget = YawOf(positionDiff);
    bearing.OwnRotation = YawOf(Forward()) + (robot.IsRidingOtherCharacter() ? robot.GetTorsoRotationY() : 0);
    bearing.RelativeRotation = DeltaAngle(bearing.OwnRotation, bearing.RotationToTarget) + TargetRotationYOffset;
    return bearing;
}

// --- Looking ---

bool AISwordsmanController::ShouldTurnTowardsTarget(float relativeRotation) const
{
    const bool flies = _firstPersonMover->IsJetpackEngaged();
    if (flies && IsUsingBow())
        return false;
    return (std::abs(relativeRotation) < 90 && !_firstPersonMover->IsKicking()) || (!_driveBy.IsCharging() && !flies) ||
           _driveBy.IsChargingWithKick();
}

void AISwordsmanController::UpdateRotationTowardsTarget(float relativeRotation)
{
    if (!ShouldTurnTowardsTarget(relativeRotation))
        return;
    const float haste = (_specialMoves.IsBreathingFire() ? 0.3f : 1) * (_route.WasJustLaunched() ? 5.0f : 1);
    _character->SetHorizontalCursorMovement(haste * HorzinotalCursorMovementPerRelativeRotation *
                                            (Time().Step * NORMALIZE_ROTATION_TO_FPS) * relativeRotation);
}

void AISwordsmanController::UpdateVerticalRotationTowardsTarget()
{
    const Character* opponent = _targetOpponentCharacter;
    float wanted = 0;
    if (opponent && (TiltTowardsTargetWhenNotUsingBow || IsUsingBow()))
        wanted = PitchOf(opponent->GetPositionForAIToAimAt(true) - _character->GetPositionForAIToAimAt(false) +
                         _attacks.GetAimOffset());
    const float haste = opponent && opponent->CharacterCategory == EnemyCategory::Vozadizaras ? 5 : 1;
    _character->SetVerticalCursorMovement(haste * VerticalCursorMovementPerRelativeRotation *
                                          DeltaAngle(_firstPersonMover->GetTotalTilt(), wanted));
}

} // namespace tarnwick
