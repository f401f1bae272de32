/*
 * Steers a mortar walker by choosing a target each frame, keeping its distance, and running two
 * separate timers for bombs and gun. Both weapons turn the same head, and the gun is handled
 * second, so during a burst its request comes last. The target's velocity is measured after both,
 * so bombs are led by the estimate of an earlier frame. The body's yaw is the reference for each
 * turn of the head.
 */
#include "ai/walkers/AIMortarWalkerController.h"
#include "core/foundation/TimeManager.h"
#include "engine/physics/Physics.h"
#include "flow/GameModeManager.h"
#include "robot/walkers/MortarWalker.h"

namespace tarnwick
{

namespace
{
/// How far its head tilts down to fire, in degrees.
constexpr float throwingPitch = 45;
/// The minimum time between a volley and the next aim.
constexpr double leastRest = 0.5;
// Stands in for zero in the flight calculations, which would otherwise divide by it.
constexpr float nearlyNothing = 0.01f;
} // namespace

void AIMortarWalkerController::Describe(TypeOf<AIMortarWalkerController>& type)
{
    type.Base<AIController>();
    type.Field("WaitBetweenAttacks", &AIMortarWalkerController::WaitBetweenAttacks);
    type.Field("AimTimeBeforeAttack", &AIMortarWalkerController::AimTimeBeforeAttack);
    type.Field("WaitBetweenSecondaryAttacks", &AIMortarWalkerController::WaitBetweenSecondaryAttacks);
    type.Field("RandomAimError", &AIMortarWalkerController::RandomAimError);
    type.Field("ThrowBombsAtTarget", &AIMortarWalkerController::ThrowBombsAtTarget);
    type.Field("AimGrenadesAtPlayer", &AIMortarWalkerController::AimGrenadesAtPlayer);
    type.Field("UseMachineGunAtTarget", &AIMortarWalkerController::UseMachineGunAtTarget);
    type.Field("UsePredictiveAiming", &AIMortarWalkerController::UsePredictiveAiming);
    type.Field("WaitBetweenAimMeasurements", &AIMortarWalkerController::WaitBetweenAimMeasurements);
    type.Field("AimOffsetY", &AIMortarWalkerController::AimOffsetY);
    type.Field("MachineGunFireDuration", &AIMortarWalkerController::MachineGunFireDuration);
    type.Field("DistanceToKeep", &AIMortarWalkerController::DistanceToKeep);
}

void AIMortarWalkerController::OnEnabled()
{
    AIController::OnEnabled();
    _mortarWalker = Find<MortarWalker>();
    const double now = Time().Now;
    _nextAttack = now + WaitBetweenAttacks.GetRandomValue();
    // With a wait of 5 seconds and an aim time of 2, it aims from second 3 to second 5. An aim
    // time longer than the wait puts the start in the past, so aiming begins at once.
    _nextStartAim = _nextAttack - AimTimeBeforeAttack.GetRandomValue();
    _nextSecondaryAttack = now + WaitBetweenSecondaryAttacks.GetRandomValue();
    _machineGunStopFireTime = _nextSecondaryAttack + MachineGunFireDuration.GetRandomValue();
    _estimatedPlayerVelocity = {};
    // Without an old position, the first measurement only stores where the target is, so a jump
    // from a previous target does not count as speed.
    _lastPlayerPosition.reset();
    _lastAimTime = now;
    drawAimError();
}

void AIMortarWalkerController::drawAimError()
{
    auto upTo = [](float bound) { return Chance().Float(-bound, bound); };
    const float x = upTo(RandomAimError.X), y = upTo(RandomAimError.Y), z = upTo(RandomAimError.Z);
    _randomAimErrorAppliedToThisAim = {x, y, z};
}

void AIMortarWalkerController::OnFrame()
{
    if (TimeManager::Instance()->IsGamePaused() || GameModeManager::IsInLevelEditor() || !_character ||
        !_character->IsAlive() || !_mortarWalker)
        return;
    refreshTargetCharacterOnOpposingTeam();
    if (!_targetOpponentCharacter || !_targetOpponentCharacter->IsAttachedAndAlive())
    {
        _character->SetAttackKeyDown(false);
        return walk({});
    }
    const Vector3 target = _targetOpponentCharacter->GetPositionForAIToAimAt(true) + Vector3::Up() * AimOffsetY;
    const Vector3 way = target - _mortarWalker->GetFirePosition();
    const Aim aim{way, relativeYaw(way)};
    walk(_targetOpponentCharacter->Position() - Position());
    throwBombs(aim);
    fireMachineGun(aim);
    if (UsePredictiveAiming && Time().Now > _lastAimTime + WaitBetweenAimMeasurements)
        measureTarget(target);
}

float AIMortarWalkerController::relativeYaw(const Vector3& way) const
{
    return DeltaAngle(Self().Euler().Y, YawOf(way));
}

void AIMortarWalkerController::walk(const Vector3& way)
{
    const float distance = way.Flat().Length();
    // With a range of 10 to 20, it advances at 25, stands at 15 and backs away at 5. Height is
    // ignored.
    const float pace = distance > DistanceToKeep.Max ? 1.0f : distance < DistanceToKeep.Min ? -1.0f : 0.0f;
    const Vector3 step = DistanceToKeep.Max > 0 ? Self().DirectionToLocal(way.Flat().Unit()) * pace : Vector3();
    _character->SetHorizontalMovement(step.X);
    _character->SetVerticalMovement(step.Z);
}

void AIMortarWalkerController::measureTarget(const Vector3& target)
{
    const double now = Time().Now;
    // The error is added to the distance before the division. A target that moved 3 units in 0.5
    // seconds gets 6 per second, and an error of 1 unit adds another 2 per second.
    if (_lastPlayerPosition)
        _estimatedPlayerVelocity = (target - *_lastPlayerPosition + _randomAimErrorAppliedToThisAim) *
                                   (1 / static_cast<float>(now - _lastAimTime));
    _lastPlayerPosition = target;
    _lastAimTime = now;
}

// --- Bombs ---

void AIMortarWalkerController::throwBombs(Aim aim)
{
    const double now = Time().Now;
    if (!ThrowBombsAtTarget || now <= _nextStartAim)
        return;
    if (now >= _nextAttack)
    {
        // The walker releases the key itself once a tick has processed it.
        _character->SetAttackKeyDown(true);
        _nextAttack = now + WaitBetweenAttacks.GetRandomValue();
        // With a wait of 4 seconds and an aim time of 6, aiming would start 2 seconds ago; it is
        // moved to 0.5 seconds from now. The check at the top also holds back the volley until
        // then, even if the wait is only 0.3.
        _nextStartAim = std::max(_nextAttack - AimTimeBeforeAttack.GetRandomValue(), now + leastRest);
        return drawAimError();
    }
    if (!AimGrenadesAtPlayer)
        return;
    if (UsePredictiveAiming)
    {
        // The aim is a copy, so this lead does not affect the gun. With 20 units to go at 10 per
        // second, a target moving at 3 per second is led by 6 units.
        const float seconds = aim.Way.Length() / getFireVelocityHorizontal(aim.Way);
        aim.Way += _estimatedPlayerVelocity * seconds;
        aim.Yaw = relativeYaw(aim.Way);
    }
    _mortarWalker->RotateHeadTowards(throwingPitch, aim.Yaw);
    _mortarWalker->SetProjectileVelocity(getFireVelocity(aim.Way));
}

float AIMortarWalkerController::elevation() const
{
    const Vector3 direction = _mortarWalker->GetFireDirection();
    return std::atan2(direction.Y, direction.Flat().Length());
}

// In its flight, the bomb falls below its straight line of fire by the height that separates that
// line from the target. At 45 degrees, 20 units away on level ground and with gravity 10, the fall
// is 20, the horizontal speed is 10, and the result is about 14.1. The absolute value keeps the
// root real for a target above the line.
float AIMortarWalkerController::getFireVelocity(const Vector3& way) const
{
    auto orNearlyNothing = [](float value) { return value == 0 ? nearlyNothing : std::abs(value); };
    const float angle = elevation(), distance = way.Flat().Length();
    const float gravity = App::Current().Get<Physics>().Gravity.Length();
    const float fall = orNearlyNothing(distance * std::tan(angle) - way.Y);
    return std::sqrt(distance * distance * gravity / 2 / fall) / orNearlyNothing(std::cos(angle));
}

float AIMortarWalkerController::getFireVelocityHorizontal(const Vector3& way) const
{
    return std::max(nearlyNothing, getFireVelocity(way) * std::abs(std::cos(elevation())));
}

// --- The gun ---

void AIMortarWalkerController::fireMachineGun(const Aim& aim)
{
    if (!UseMachineGunAtTarget)
        return;
    const double now = Time().Now;
    const bool fires = now > _nextSecondaryAttack;
    // Set in each frame, so the key is also released between bursts.
    _character->SetSecondAttackKeyHeld(fires);
    if (!fires)
        return;
    _mortarWalker->RotateHeadTowards(PitchOf(aim.Way), aim.Yaw);
    if (now <= _machineGunStopFireTime)
        return;
    // If a burst ends at second 10, with a wait of 3 and a duration of 2, the next runs from 13 to
    // 15. The key is released in the next frame, when the new start lies ahead.
    _nextSecondaryAttack = now + WaitBetweenSecondaryAttacks.GetRandomValue();
    _machineGunStopFireTime = _nextSecondaryAttack + MachineGunFireDuration.GetRandomValue();
}

} // namespace tarnwick
