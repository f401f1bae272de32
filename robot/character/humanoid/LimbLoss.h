#pragma once
#include "combat/WeaponType.h"
#include "engine/base/Vector.h"
#include "engine/world/Routine.h"
#include "robot/character/humanoid/Faculty.h"
#include <span>
#include <string>

namespace tarnwick
{

class BaseBodyPart;
class MechBodyPart;
struct WeaponKind;

/// How it fights on with what it has left, and which wounds kill it.
class LimbLoss : public Faculty
{
public:
    using Faculty::Faculty;

    void OnModelCreated();
    /// After each hit.
    void OnWounded(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                   Vector3 impactDirection, bool knockbackOnImpact);
    /// The robot is to die of it.
    bool IsMortallyWounded() const { return _isMortallyWounded; }
    /// It cannot use that part any more, nor what the part holds.
    void SetBodyPartDamaged(MechBodyPartType partType);
    bool HasDamageOnlyTo(MechBodyPartType partType) const;
    void PlayImpactReaction(const Vector3& impactDirection, const std::string& animationNameSuffix);

    float GetMoveSpeedMultiplier() const;
    void RefreshOneLeggedness();
    void SetRunAnimationSpeedMultiplier(float value);
    /// May be none.
    const MechBodyPart* FindHead() const;

private:
    /// True when it has shown the loss in a way of its own.
    bool lose(const BaseBodyPart& bodyPart);
    bool hasHeadTakenLethalDamage() const;
    /// These in this order, and then whatever else needs the arm.
    void drop(std::initializer_list<WeaponType> first, bool WeaponKind::*neededArm);
    void takeUpLater(WeaponType weaponType);
    Routine waitThenDispatchEventIfStillAlive(Event<> event);

    /// Voxels of the head that it cannot live without.
    std::vector<int> _headArrayPositionsForLethalDamage;
    bool _isMortallyWounded = false;
    double _hitReactionsDisabledUntil = 0;
};

} // namespace tarnwick
