#include "robot/character/humanoid/LimbLoss.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void LimbLoss::OnModelCreated()
{
    if (const MechBodyPart* head = _robot.KillOnHeadDamage ? FindHead() : nullptr)
        _headArrayPositionsForLethalDamage =
            head->GetArrayPositionsOfCubeWithYOffsetFromParentConnectors(model()->HeadLethalDamageOffsetFromNeck, 2);
    SetRunAnimationSpeedMultiplier(1);
}

const MechBodyPart* LimbLoss::FindHead() const { return _robot.GetBodyPart(MechBodyPartType::Head); }

// --- Damage ---

void LimbLoss::OnWounded(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                         Vector3 impactDirection, bool knockbackOnImpact)
{
    _its.Melee.TurnDamageOff();
    const MechBodyPartType type = damagedBodyPart.PartType;
    if (_robot.KillOnHeadDamage && type == MechBodyPartType::Head &&
        damagedBodyPart.HasDestroyedNumVoxels(_robot.MinHeadVoxelsDamagedForDeath) && hasHeadTakenLethalDamage())
    {
        _isMortallyWounded = true;
        damagedBodyParts().insert(type);
    }
    if (_robot.MinSpineVoxelsDamagedForDeath > 0 && type == MechBodyPartType::Spine &&
        damagedBodyPart.HasDestroyedNumVoxels(_robot.MinSpineVoxelsDamagedForDeath))
        _isMortallyWounded = true;

    const bool wasArmed = _its.Arsenal.CarriesAny(), hadLegDamage = _robot.HasLegDamage();
    bool hasReacted = damagedBodyPart.HasLostAllConnectionPointsToParent() && lose(damagedBodyPart);
    for (const BaseBodyPart* part : disconnectedBodyParts)
        if (part)
            hasReacted |= lose(*part);
    if (type == MechBodyPartType::Shield)
    {
        damagedBodyParts().insert(type);
        DamageSerializationManager::Instance()->AddPartDamaged(_robot, damagedBodyPart.GetBodyPartID());
    }
    impactDirection.Y = std::max(0.0f, impactDirection.Y);
    if (knockbackOnImpact)
        _its.Knockdown.KnockBack(impactDirection * _robot.VelocityKnockbackOnImpact, _robot.DistanceToKnockback);
    if (_isMortallyWounded)
        return;

    if (wasArmed && !_its.Arsenal.CarriesAny() && !_robot.IsAIControlled())
        _robot.Start(waitThenDispatchEventIfStillAlive(GlobalEvents::PlayerSurvivedDamageButDroppedAllWeapons));
    if (!hadLegDamage && _robot.HasLegDamage())
        _robot.Start(waitThenDispatchEventIfStillAlive(GlobalEvents::PlayerSurvivedDamageButLostLeg));
    RefreshOneLeggedness(); // first, since it may replace the controller that plays the reaction
    if (!hasReacted)
        PlayImpactReaction(impactDirection, {});
}

bool LimbLoss::lose(const BaseBodyPart& bodyPart)
{
    using enum WeaponType;
    const MechBodyPartType type = bodyPart.PartType;
    damagedBodyParts().insert(type);
    if (type != MechBodyPartType::None)
        DamageSerializationManager::Instance()->AddPartDamaged(_robot, bodyPart.GetBodyPartID());

    // A robot lives as long as it has something to fight with.
    const bool hasLaser = _its.Abilities.Has(UpgradeType::EnergyLaser);
    const bool hasAbility = hasLaser || _its.Abilities.Has(UpgradeType::FlameBreath);
    const bool kicks = _robot.HasUpgrade(UpgradeType::KickUnlock);
    const bool onlyKicks = kicks && !hasAbility && _its.Arsenal.Equipped() == None;
    // If the robot is about to take up this weapon, its hand is only empty for a moment, so it does not depend on its
    // legs.
    const WeaponType oneHanded = _its.Arsenal.FindOneHanded();
    const bool needsLegs = onlyKicks && (oneHanded == None || type == MechBodyPartType::RightArm);
    const bool needsNoArms =
        onlyKicks || hasAbility ||
        (kicks && GameModeManager::ShouldPlayerSurviveWeaponlessWithKick() && !_robot.HasLegDamage());
    if ((type == MechBodyPartType::RightArm && !needsNoArms) ||
        (type == MechBodyPartType::Head && hasHeadTakenLethalDamage()) ||
        (type == MechBodyPartType::Spine && !_robot.HasArtificialBodyPartRoot()) ||
        (_robot.KillIfNoLegs && _robot.HasLegDamageInBothLegs()) || (needsLegs && _robot.HasLegDamage()))
        _isMortallyWounded = true;

    if (type == MechBodyPartType::RightArm)
    {
        if (_its.Arsenal.Equipped() == DualSword && _its.Arsenal.Has(DualHammer))
            _its.Arsenal.Equip(DualHammer, true);
        const bool takesHammer = _its.Arsenal.IsWaitingToSwitch() && _its.Arsenal.Equipped() == DualSword;
        drop({Sword, Hammer, Bow, Shield, Spear, DualSword}, &WeaponKind::NeedsRightArm);
        if (takesHammer && !_isMortallyWounded) // its empty hand has cancelled the change
            _its.Arsenal.Equip(DualHammer, true);
    }
    if (type != MechBodyPartType::LeftArm)
        return false;
    _isMortallyWounded |= oneHanded == None && !needsNoArms;
    // Do this first, since a change of controller would interrupt the clip.
    drop({Bow, Hammer, Shield, DualHammer}, &WeaponKind::NeedsLeftArm);
    if (_isMortallyWounded || oneHanded == None)
        return false;
    takeUpLater(oneHanded);
    if (_its.Knockdown.IsDown() || !model())
        return false;
    model()->PlayUpper("DroppedBow_SwitchToSword");
    _hitReactionsDisabledUntil = Time().Now + 1;
    return true;
}

void LimbLoss::SetBodyPartDamaged(MechBodyPartType partType)
{
    using enum WeaponType;
    damagedBodyParts().insert(partType);
    if (partType == MechBodyPartType::LeftArm)
    {
        drop({Hammer, Bow, Shield, DualHammer}, &WeaponKind::NeedsLeftArm);
        if (_its.Arsenal.Has(Sword))
            takeUpLater(Sword);
    }
    else if (partType == MechBodyPartType::RightArm)
        drop({Sword, Spear, DualSword, Hammer, Bow}, &WeaponKind::NeedsRightArm);
    RefreshOneLeggedness();
}

void LimbLoss::drop(std::initializer_list<WeaponType> first, bool WeaponKind::*neededArm)
{
    for (WeaponType weapon : first)
        _its.Arsenal.Drop(weapon);
    _its.Arsenal.DropAllThatNeed(neededArm);
}

void LimbLoss::takeUpLater(WeaponType weaponType)
{
    auto takeUp = [this, weaponType]
    {
        if (_robot.IsAlive() && _its.Arsenal.Equipped() == WeaponType::None)
            _its.Arsenal.Equip(weaponType, true);
    };
    DelegateScheduler::Instance()->Schedule(Callback<>(_robot, takeUp), 1.5);
}

bool LimbLoss::hasHeadTakenLethalDamage() const
{
    const MechBodyPart* head = FindHead();
    // In modes where nothing falls off robots, a severed head is only hidden.
    return !_robot.KillOnHeadDamage || !head || !head->Self().IsActive() || head->HasParentConnectionBeenSevered() ||
           std::ranges::any_of(_headArrayPositionsForLethalDamage,
                               [head](int position) { return !head->HasVoxelAtPosition(position); });
}

bool LimbLoss::HasDamageOnlyTo(MechBodyPartType partType) const
{
    return damagedBodyParts().size() == 1 && damagedBodyParts().contains(partType);
}

Routine LimbLoss::waitThenDispatchEventIfStillAlive(Event<> event)
{
    co_await Seconds(0.5);
    if (_robot.IsAlive())
        DispatchEvent(event);
}

void LimbLoss::PlayImpactReaction(const Vector3& impactDirection, const std::string& animationNameSuffix)
{
    if (Time().Now < _hitReactionsDisabledUntil || !_robot.IsAlive() || !model())
        return;
    if (_its.Knockdown.IsDown())
    {
        if (_its.Knockdown.IsLying())
            playBoth("Fallen_HitReaction");
        return;
    }
    const Object* chest = model()->TorsoTransform ? model()->TorsoTransform : model()->SpineTransform;
    const float angle = DeltaAngle(YawOf(chest ? chest->Forward() : _robot.Forward()), YawOf(impactDirection));
    const char* way = std::abs(angle) <= 45    ? "Forwards"
                      : std::abs(angle) >= 135 ? "Backwards"
                      : angle > 0              ? "Right"
                                               : "Left";
    model()->PlayUpper(std::string("HitReaction") + way + animationNameSuffix);
}

// --- Legs ---

float LimbLoss::GetMoveSpeedMultiplier() const { return _robot.HasLegDamage() ? 0.5f : 1; }

void LimbLoss::RefreshOneLeggedness()
{
    if (!model())
        return;
    const bool lacksLeft = _robot.IsDamaged(MechBodyPartType::LeftLeg);
    const bool lacksRight = _robot.IsDamaged(MechBodyPartType::RightLeg);
    setBothBools("IsCrawling", lacksLeft && lacksRight);
    model()->SetLegsBool("IsOneLeggedRight", lacksLeft && !lacksRight);
    model()->SetLegsBool("IsOneLeggedLeft", lacksRight && !lacksLeft);
    _its.Arsenal.RefreshAnimator();
    if (lacksLeft || lacksRight)
        SetRunAnimationSpeedMultiplier(lacksLeft && lacksRight ? 1 : _robot.OneLeggedAnimatorRunSpeedMultiplier);
}

void LimbLoss::SetRunAnimationSpeedMultiplier(float value)
{
    if (model())
        model()->SetLegsFloat("RunSpeed", _robot.BaseAnimatorRunSpeed * value);
}

} // namespace tarnwick
