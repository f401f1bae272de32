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

/// How it continues to fight with the limbs it has left, and which damage kills it.
class LimbLoss : public Faculty
{
public:
    using Faculty::Faculty;

    void OnModelCreated();
    /// Called after each hit.
    void OnWounded(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                   Vector3 impactDirection, bool knockbackOnImpact);
    /// True if the damage kills the robot.
    bool IsMortallyWounded() const { return _isMortallyWounded; }
    /// From then on, the robot can use neither that part nor anything that the part holds.
    void SetBodyPartDamaged(MechBodyPartType partType);
    bool HasDamageOnlyTo(MechBodyPartType partType) const;
    void PlayImpactReaction(const Vector3& impactDirection, const std::string& animationNameSuffix);

    float GetMoveSpeedMultiplier() const;
    void RefreshOneLeggedness();
    void SetRunAnimationSpeedMultiplier(float value);
    /// Can be null.
    const MechBodyPart* FindHead() const;

private:
    /// Returns true if it has already played its own reaction to the loss.
    bool lose(const BaseBodyPart& bodyPart);
    bool hasHeadTakenLethalDamage() const;
    /// Drops these in this order, and then everything else that needs the arm.
    void drop(std::initializer_list<WeaponType> first, bool WeaponKind::*neededArm);
    void takeUpLater(WeaponType weaponType);
    Routine waitThenDispatchEventIfStillAlive(Event<> event);

    /// Voxels of the head that it cannot live without.
    std::vector<int> _headArrayPositionsForLethalDamage;
    bool _isMortallyWounded = false;
    double _hitReactionsDisabledUntil = 0;
};

} // namespace tarnwick
