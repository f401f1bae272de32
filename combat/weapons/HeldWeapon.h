#pragma once
#include "combat/WeaponType.h"
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BaseBodyPart;
class FireSpreadDefinition;
class Robot;

/// A weapon on a robot's model, as the robot sees it: something to show that does no harm. Weapons that strike derive
/// from it.
class HeldWeapon : public Component
{
public:
    tarnwick::WeaponType WeaponType = tarnwick::WeaponType::None;
    /// Shown together with this one when the robot carries that too.
    tarnwick::WeaponType ShowAdditionalType = tarnwick::WeaponType::None;

    static void Describe(TypeOf<HeldWeapon>& type);

    virtual void SetOwner(Robot& /*owner*/) {}
    virtual void AddImmuneCharacter(Robot& /*character*/) {}
    virtual void RemoveImmuneCharacter(Robot& /*character*/) {}
    /// Cuts what it touches as long as it is active.
    virtual void SetWeaponDamageActive(bool /*value*/) {}
    virtual bool IsWeaponDamageActive() const { return false; }
    /// False when that attack was heard already on that robot.
    virtual bool TryPlayImpactSound(int /*attackID*/, BaseBodyPart& /*bodyPartHit*/, Robot* /*limbOwner*/)
    {
        return false;
    }
    /// What it sets on fire, and how; none for nothing.
    virtual void SetFireSpreadDefinition(const FireSpreadDefinition* /*fire*/) {}
    /// Stuns whom it hits.
    virtual void SetIsEMPDamage(bool /*value*/, float /*empStunDuration*/) {}
    /// Looks like what it does.
    virtual void ReplaceModelWithVariantMatching(bool /*isOnFire*/, bool /*isMultiplayer*/,
                                                 const Colour& /*weaponGlowColor*/, bool /*isEMP*/)
    {
    }
    /// Kicks while its damage is active; none for most.
    virtual Object* GetKickProbe() const { return nullptr; }
    /// Lets go of it for good: it falls to the floor.
    virtual void DropWeapon();
    bool IsWeaponDropped() const { return _isWeaponDropped; }

protected:
    bool _isWeaponDropped = false;
};

} // namespace tarnwick
