#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/base/Vector.h"
#include "engine/session/NetworkId.h"
#include "engine/world/Ref.h"
#include "net/schema/MechBodyPartID.h"
#include <span>
#include <string>

namespace tarnwick
{

class BaseBodyPart;
class MechBodyPart;

/// A robot as its own body, and whatever damages it, sees it: what stands on the robot's object implements this. The
/// answers here are those of a robot outside any session.
class Robot
{
public:
    virtual ~Robot() = default;

    virtual bool IsAlive() const { return true; }
    /// Known to no other peer, or no longer.
    virtual bool IsDetached() const { return true; }
    bool IsAttachedAndAlive() const { return IsAlive() && !IsDetached(); }
    /// Also while it lives.
    virtual bool HasBeenDeadLessThan(float /*seconds*/) const { return true; }
    /// None while it is detached.
    virtual NetworkId GetNetworkID() const { return {}; }
    virtual bool HasLocalControl() const { return false; }
    virtual bool IsPlayer() const { return false; }
    virtual bool IsMainPlayer() const { return false; }
    /// It is the one with two legs that players are.
    virtual bool IsFirstPersonMover() const { return false; }
    virtual bool IsImmuneToDamage() const { return false; }
    virtual bool IsSpeaking() const { return false; }

    /// It cannot use that part any more, nor what the part holds.
    virtual void SetBodyPartDamaged(MechBodyPartType) {}
    /// One of its parts holds it up in place of the usual one.
    virtual void SetHasArtificialBodyPartRoot() {}
    /// After each hit on a living robot. Lost parts may be of other robots by now, or gone.
    virtual void OnBodyPartsDamaged(MechBodyPart& /*damagedBodyPart*/,
                                    std::span<const Ref<MechBodyPart>> /*disconnectedBodyParts*/,
                                    const Vector3& /*impactDirection*/, int /*attackID*/, bool /*knockbackOnImpact*/,
                                    Robot* /*damageOrigin*/, DamageSourceType)
    {
    }
    // Of attacks with melee weapons, its own and those of others.
    /// The attack has hit it.
    virtual void TrackAttackIDLanded(int /*attackID*/) {}
    virtual bool WasAttackIDJustDeflected(int /*attackID*/) const { return false; }
    /// Its weapon has hit another robot, or armour.
    virtual void OnStruckOpponent(Robot& /*opponent*/, int /*attackID*/) {}
    virtual void OnWeaponCollidedWithArmor(const Vector3& /*impactDirection*/) {}
    /// False when the weapon in its hand has sounded for that attack already.
    virtual bool TryPlayImpactSoundForCurrentWeapon(int /*attackID*/, BaseBodyPart& /*bodyPartHit*/) { return false; }

    // What its model tells it.
    /// An animation was started on its upper body, or on its legs.
    virtual void OnPlayUpperAnimationCalled(const std::string& /*animationName*/) {}
    virtual void OnPlayLegsAnimationCalled(const std::string& /*animationName*/) {}
    virtual void OnSwordCutFinished() {}
    virtual void OnSwordSwingStarted() {}
    virtual void OnAirCleaveIntroFinished() {}
    virtual void OnDualWieldingSwingStarted() {}
    virtual void OnSecondaryWeaponSwingStarted() {}
    /// Its feet stick to the ground.
    virtual bool IsUsingMagBoots() const { return false; }
};

} // namespace tarnwick
