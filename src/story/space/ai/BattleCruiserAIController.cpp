/*
 * Flies a ship by setting movement, cursor and key inputs on its character in each physics tick. A
 * tick finds the opponent, turns its position into two angles off the ship's nose and lets the
 * behaviours act first; they can claim turning, movement or weapons, and the controller handles
 * what is left. Weapons run on timers. Each shot is announced as a global event that carries the
 * shooter, and other ships answer by resetting their own timer for that weapon.
 */
#include "story/space/ai/BattleCruiserAIController.h"
#include "ai/behaviours/AIBehaviour.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/WorldQueries.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
/// The maximum angle off its nose at which it still fires, horizontally and vertically, in degrees.
constexpr float fireCone = 70;
} // namespace

void BattleCruiserAIController::Describe(TypeOf<BattleCruiserAIController>& type)
{
    using Self = BattleCruiserAIController;
    type.Base<AIController>();
    type.Field("UseLaser", &Self::UseLaser);
    type.Field("FireLaserCooldown", &Self::FireLaserCooldown);
    type.Field("GlobalFireLaserCooldown", &Self::GlobalFireLaserCooldown);
    type.Field("UseGatlingGun", &Self::UseGatlingGun);
    type.Field("GatlingUsesSecondaryAttackKey", &Self::GatlingUsesSecondaryAttackKey);
    type.Field("FireGatlingDuration", &Self::FireGatlingDuration);
    type.Field("FireGatlingCooldown", &Self::FireGatlingCooldown);
    type.Field("GlobalFireGatlingCooldown", &Self::GlobalFireGatlingCooldown);
    type.Field("UseMissile", &Self::UseMissile);
    type.Field("MissileWaitTime", &Self::MissileWaitTime);
    type.Field("GlobalMissileCooldown", &Self::GlobalMissileCooldown);
    type.Field("NumMissilesBeforeLongerWait", &Self::NumMissilesBeforeLongerWait);
    type.Field("LongerMissileWaitTime", &Self::LongerMissileWaitTime);
    type.Field("ConstantTurnSpeed", &Self::ConstantTurnSpeed);
    type.Field("NearTurnSpeed", &Self::NearTurnSpeed);
    type.Field("DistanceToMoveTowardsPlayer", &Self::DistanceToMoveTowardsPlayer);
    type.Field("AimingYOffset", &Self::AimingYOffset);
    type.Field("AIBehaviourTemplates", &Self::AIBehaviourTemplates);
}

void BattleCruiserAIController::OnEnabled()
{
    AIController::OnEnabled();
    const double now = Time().Now;
    _nextTimeToFireLaser = now + FireLaserCooldown.GetRandomValue();
    _nextTimeForMissile = now + MissileWaitTime.GetRandomValue();
    _nextTimeToFireGatlingGun = now + FireGatlingCooldown.GetRandomValue();
    _timeToStopFiringGatlingGun = -1;
    // What follows runs once in the life of the controller: a second pass would copy the
    // behaviours again and repeat the listeners. The timers above are drawn anew each time it is
    // enabled.
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    for (const Ref<AIBehaviour>& original : AIBehaviourTemplates)
    {
        AIBehaviour& behaviour = App::Current().World.Instantiate(*original, Placement(Self()));
        behaviour.Initialize(*this);
        _aiBehaviours.emplace_back(behaviour);
    }
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::AIFiredLaser, this, &BattleCruiserAIController::onFiredLaser);
    events.AddEventListener(GlobalEvents::AIFiredMissile, this, &BattleCruiserAIController::onFiredMissile);
    events.AddEventListener(GlobalEvents::AIFiredGatlingGun, this, &BattleCruiserAIController::onFiredGatlingGun);
}

// --- Taking turns ---

void BattleCruiserAIController::tell(Event<BattleCruiserAIController*> event)
{
    // The sender goes along because it listens to the event, too, and has to recognise its own
    // shot.
    GlobalEventManager::Instance()->Dispatch(event, this);
}

void BattleCruiserAIController::onFiredLaser(BattleCruiserAIController* who)
{
    // Its own wait was already set when it fired. For the others the new time replaces the old
    // one, even if that was later: with 8 seconds left and a drawn wait of 2, this ship is ready
    // in 2.
    if (who != this)
        _nextTimeToFireLaser = Time().Now + GlobalFireLaserCooldown.GetRandomValue();
}

void BattleCruiserAIController::onFiredGatlingGun(BattleCruiserAIController* who)
{
    if (who != this)
        _nextTimeToFireGatlingGun = Time().Now + GlobalFireGatlingCooldown.GetRandomValue();
}

void BattleCruiserAIController::onFiredMissile(BattleCruiserAIController* who)
{
    if (who != this)
        _nextTimeForMissile = Time().Now + GlobalMissileCooldown.GetRandomValue();
}

// --- Each tick ---

void BattleCruiserAIController::OnPhysicsStep()
{
    if (isTimeStandingStill() || !_character || !_character->IsAlive())
        return;
    refreshTargetCharacterOnOpposingTeam();
    if (!_targetOpponentCharacter || !_targetOpponentTransform)
        return;
    // Released before the behaviours run, so one that wants the jet pack has to press the key
    // again in each tick.
    _character->SetJetPackKeyHeld(false);

    const Vector3 aimPoint = _targetOpponentTransform->Position() + Up() * AimingYOffset;
    // In the ship's own space, straight ahead is 0 for both angles. DeltaAngle makes them signed,
    // so 350 degrees counts as -10, as the cone test and the steering need.
    const Vector3 seen = Self().PointToLocal(aimPoint);
    const float relativeRotationX = DeltaAngle(0, WorldQueries::GetRotationXFromDirection(seen));
    const float relativeRotationY = DeltaAngle(0, WorldQueries::GetRotationYFromDirection(seen));
    const Vector3 positionDiff = aimPoint - Position();

    // Cleared first and then gathered in list order: a behaviour can see what those before it have
    // claimed in this tick, but not what later ones will claim.
    _disableTurningFromAIBehaviour = _disableMovementFromAIBehaviour = _disableWeaponsFromAIBehaviour = false;
    for (const Ref<AIBehaviour>& behaviour : _aiBehaviours)
    {
        behaviour->UpdateBehaviour(*_targetOpponentCharacter, positionDiff, relativeRotationX, relativeRotationY);
        _disableTurningFromAIBehaviour |= behaviour->DisableOtherTurningThisFrame();
        _disableMovementFromAIBehaviour |= behaviour->DisableOtherMovementInputThisFrame();
        _disableWeaponsFromAIBehaviour |= behaviour->DisableOtherWeaponsFireThisFrame();
    }
    if (!_disableTurningFromAIBehaviour)
        RotateTowardsTarget(relativeRotationX, relativeRotationY);
    const bool isInSight = std::abs(relativeRotationX) <= fireCone && std::abs(relativeRotationY) <= fireCone;
    if (!_disableWeaponsFromAIBehaviour && isInSight)
        updateWeaponsFire();
    else if (!_disableWeaponsFromAIBehaviour && _timeToStopFiringGatlingGun > 0)
        holdGatlingKey(false); // until the opponent is in sight again
    if (!_disableMovementFromAIBehaviour)
        _character->SetVerticalMovement(positionDiff.Length() > DistanceToMoveTowardsPlayer ? 1 : 0);
}

void BattleCruiserAIController::RotateTowardsTarget(float relativeRotationX, float relativeRotationY)
{
    // Beyond 20 degrees the speed is fixed; up to 20 it shrinks with the angle, so the turn eases
    // off as the nose lines up. With ConstantTurnSpeed 2 and NearTurnSpeed 0.1, 90 degrees gives
    // 2, 5 degrees gives 0.5 and -5 gives -0.5.
    const auto looking = [this](float degrees) {
        return std::abs(degrees) > 20 ? (degrees > 0 ? ConstantTurnSpeed : -ConstantTurnSpeed)
                                      : degrees * NearTurnSpeed;
    };
    _character->SetHorizontalCursorMovement(looking(relativeRotationY));
    // Negated because the angle grows downwards, while the cursor input grows upwards.
    _character->SetVerticalCursorMovement(-looking(relativeRotationX));
}

// --- Weapons ---

void BattleCruiserAIController::updateWeaponsFire()
{
    const double now = Time().Now;
    if (UseLaser && now > _nextTimeToFireLaser)
    {
        _nextTimeToFireLaser = now + FireLaserCooldown.GetRandomValue();
        _character->SetAttackShipLaserKeyDown(true);
        tell(GlobalEvents::AIFiredLaser);
    }
    if (UseGatlingGun && now > _nextTimeToFireGatlingGun)
    {
        // The next burst is counted from the end of this one: at 100, with a duration of 3 and a
        // cooldown of 5, it stops at 103 and may start again after 108.
        _timeToStopFiringGatlingGun = now + FireGatlingDuration.GetRandomValue();
        _nextTimeToFireGatlingGun = _timeToStopFiringGatlingGun + FireGatlingCooldown.GetRandomValue();
        if (GatlingUsesSecondaryAttackKey)
            _character->SetAttackShipRocketKeyDown(true);
        else
            _character->SetAttackShipLaserKeyDown(true);
        tell(GlobalEvents::AIFiredGatlingGun);
    }
    // Also entered in the tick in which a burst starts, so press and hold come together. If the
    // time ran out while the opponent was out of sight, the next tick in sight ends the burst
    // here.
    if (_timeToStopFiringGatlingGun > 0)
    {
        const bool isOver = now > _timeToStopFiringGatlingGun;
        holdGatlingKey(!isOver);
        if (isOver)
            _timeToStopFiringGatlingGun = -1;
    }
    if (UseMissile && now > _nextTimeForMissile)
        fireMissile();
}

void BattleCruiserAIController::holdGatlingKey(bool isHeld)
{
    if (GatlingUsesSecondaryAttackKey)
        _character->SetAttackShipRocketKeyHeld(isHeld);
    else
        _character->SetAttackShipLaserKeyHeld(isHeld);
}

void BattleCruiserAIController::fireMissile()
{
    // The counter is reset before this missile is added, so the missile that brings the long wait
    // is also the first of the next series: with 3, the long wait follows missiles 4, 7 and 10.
    const bool isLongWait = _missilesFiredBeforeLongWait == NumMissilesBeforeLongerWait;
    if (isLongWait)
        _missilesFiredBeforeLongWait = 0;
    _nextTimeForMissile = Time().Now + (isLongWait ? LongerMissileWaitTime : MissileWaitTime).GetRandomValue();
    _character->SetAttackShipRocketKeyDown(true);
    ++_missilesFiredBeforeLongWait;
    tell(GlobalEvents::AIFiredMissile);
}

} // namespace tarnwick
