#include "ai/behaviours/AttackAIBehaviour.h"
#include "ai/behaviours/AIComposableBehaviourController.h"
#include "engine/base/Text.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
/// The stick position (right, forward) for each FacingDirection.
constexpr Vector2 stickOfFacing[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
} // namespace

void AttackAIBehaviour::Describe(TypeOf<AttackAIBehaviour>& type)
{
    type.Field("WaitBeforeFirstUse", &AttackAIBehaviour::WaitBeforeFirstUse);
    type.Field("Cooldown", &AttackAIBehaviour::Cooldown);
    type.Field("MinRange", &AttackAIBehaviour::MinRange);
    type.Field("MaxRange", &AttackAIBehaviour::MaxRange);
    type.Field("HasMinRotationX", &AttackAIBehaviour::HasMinRotationX);
    type.Field("MinRotationX", &AttackAIBehaviour::MinRotationX);
    type.Field("ResetTiltToZero", &AttackAIBehaviour::ResetTiltToZero);
    type.Field("DisableTurning", &AttackAIBehaviour::DisableTurning);
    type.Field("OverrideTilt", &AttackAIBehaviour::OverrideTilt);
    type.Field("OverrideTiltYOffset", &AttackAIBehaviour::OverrideTiltYOffset);
    type.Field("OverrideTiltYOffset_LegsCutOff", &AttackAIBehaviour::OverrideTiltYOffset_LegsCutOff);
    type.Field("IsRangedAttack", &AttackAIBehaviour::IsRangedAttack);
    type.Field("InitialMoveDirection", &AttackAIBehaviour::InitialMoveDirection);
    type.Field("InitialMoveDuration", &AttackAIBehaviour::InitialMoveDuration);
    type.Field("DelayBeforeAttack", &AttackAIBehaviour::DelayBeforeAttack);
    type.Field("KeepRangeToTarget", &AttackAIBehaviour::KeepRangeToTarget);
    type.Field("MoveBackIfRangeLessThan", &AttackAIBehaviour::MoveBackIfRangeLessThan);
    type.Field("MoveForwardIfRangeMoreThan", &AttackAIBehaviour::MoveForwardIfRangeMoreThan);
    type.Field("PauseInPlaceAfterDamageStopped", &AttackAIBehaviour::PauseInPlaceAfterDamageStopped);
}

AttackDirection AttackAIBehaviour::GetAttackDirection(FacingDirection facingDirection)
{
    const auto number = static_cast<size_t>(facingDirection);
    if (number >= std::size(stickOfFacing))
        throw std::logic_error("Can't get AttackDirection from: " + ToText(static_cast<int>(facingDirection)));
    const Vector2 stick = stickOfFacing[number];
    if (stick.X != 0)
        return stick.X > 0 ? AttackDirection::Left : AttackDirection::Right;
    return stick.Y > 0 ? AttackDirection::Forward : AttackDirection::Back;
}

void AttackAIBehaviour::UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff,
                                        float relativeRotationX, float relativeRotationY)
{
    if (!hasAliveCharacter())
        return;
    const double now = Time().Now;
    const float distance = positionDiff.Length();
    if (!_isBehaviourActive)
    {
        if (!canActivate(distance, relativeRotationX))
            return;
        _isBehaviourActive = true;
        _hasPerformedAction = _hasDamageStarted = false;
        _lastActivationTime = now;
        _timeDamageStopped = -1;
    }
    aim(targetOpponentCharacter, relativeRotationY);
    if (_firstPersonMover->IsWeaponDamageActive())
        _hasDamageStarted = true;
    else if (_hasDamageStarted && _timeDamageStopped < 0)
        _timeDamageStopped = now;
    move(distance);

    const double timeOfAction = _lastActivationTime + DelayBeforeAttack;
    if (!_hasPerformedAction)
        _hasPerformedAction = now > timeOfAction && tryPerformAction();
    else if (isNoLongerPerformingAction() && now > timeOfAction + 0.3)
        _isBehaviourActive = false;
}

bool AttackAIBehaviour::canActivate(float distance, float relativeRotationX) const
{
    const float below = DeltaAngle(0, relativeRotationX);
    return !_composableController->IsWeaponInputDisabledByAnyAIBehaviour() &&
           Time().Now > _lastActivationTime + Cooldown &&
           _controller->GetTimeSinceControllerEnabled() >= WaitBeforeFirstUse &&
           (MinRange < 0 || distance > MinRange) && (MaxRange < 0 || distance < MaxRange) &&
           (!HasMinRotationX || (below > -90 && below < -MinRotationX)) &&
           !_firstPersonMover->CantAttackInDirectionDueToLimbDamage(GetAttackDirection(InitialMoveDirection));
}

void AttackAIBehaviour::aim(const Character& opponent, float relativeRotationY)
{
    if (!ResetTiltToZero && !OverrideTilt)
        return;
    const FirstPersonMover& robot = *_firstPersonMover;
    float wanted = 0;
    if (!ResetTiltToZero)
    {
        Vector3 direction = opponent.GetPositionForAIToAimAt(IsRangedAttack) - robot.GetPositionForAIToAimAt(false);
        direction.Y += robot.HasLegDamageInBothLegs() ? OverrideTiltYOffset_LegsCutOff : OverrideTiltYOffset;
        wanted = PitchOf(direction);
    }
    _composableController->RotateTowardsTarget(DeltaAngle(robot.GetTotalTilt(), wanted),
                                               DisableTurning ? 0 : relativeRotationY);
}

void AttackAIBehaviour::move(float distance)
{
    const double now = Time().Now;
    const bool pauses = PauseInPlaceAfterDamageStopped > 0 && _timeDamageStopped > 0 && now > _timeDamageStopped &&
                        now < _timeDamageStopped + PauseInPlaceAfterDamageStopped;
    Vector2 stick;
    if (now < _lastActivationTime + InitialMoveDuration)
        stick = stickOfFacing[static_cast<size_t>(InitialMoveDirection)];
    else if (!pauses)
    {
        if (!KeepRangeToTarget)
            return;
        if (MoveBackIfRangeLessThan > 0 && distance < MoveBackIfRangeLessThan)
            stick.Y = -1;
        else if (MoveForwardIfRangeMoreThan > 0 && distance >= MoveForwardIfRangeMoreThan)
            stick.Y = 1;
    }
    _character->SetHorizontalMovement(stick.X);
    _character->SetVerticalMovement(stick.Y);
}

bool AttackAIBehaviour::tryPerformAction()
{
    _character->SetAttackKeyDown(true);
    return true;
}

bool AttackAIBehaviour::isNoLongerPerformingAction() const { return !_firstPersonMover->IsSwingingMeleeWeapon(); }

// --- With an ability ---

void UseAbilityAIBehaviour::Describe(TypeOf<UseAbilityAIBehaviour>& type)
{
    type.Base<AttackAIBehaviour>();
    type.Field("AbilityToUse", &UseAbilityAIBehaviour::AbilityToUse);
    type.Field("HeldDuration", &UseAbilityAIBehaviour::HeldDuration);
}

bool UseAbilityAIBehaviour::tryPerformAction()
{
    if (!_firstPersonMover->CurrentAbilityIs(AbilityToUse))
    {
        _character->SetNextAbilityButtonDown(true);
        return false;
    }
    if (_timeToStopHoldingAbiliyButton < 0)
    {
        _character->SetUseAbilityButtonDown(true);
        if (HeldDuration.Max <= 0)
            return true;
        _timeToStopHoldingAbiliyButton = Time().Now + HeldDuration.GetRandomValue();
    }
    const bool isOver = Time().Now > _timeToStopHoldingAbiliyButton;
    _character->SetUseAbilityButtonHeld(!isOver);
    if (isOver)
        _timeToStopHoldingAbiliyButton = -1;
    return isOver;
}

bool UseAbilityAIBehaviour::isNoLongerPerformingAction() const { return !_firstPersonMover->IsUsingAnyAbility(); }

} // namespace tarnwick
