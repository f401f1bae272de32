#pragma once
#include "combat/WeaponType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class BladeCutArea;
class FirstPersonMover;
class HammerImpactMeleeArea;
class MechBodyPart;
class MeleeImpactArea;
class SwordHitArea;

/// The volume around a blade or shield that stops other robots' weapons. It also makes its own blade bounce off walls.
/// It only reports that two weapons have met; the robots decide what happens to them.
class SwordBlockArea : public Component
{
public:
    /// For shields: the part whose voxels are cut instead of those of its bearer. Then only hits on these voxels are
    /// blocked.
    Ref<MechBodyPart> ShieldingBodyPart;
    /// The hit area of the same weapon. Its owner is the bearer of this area.
    Ref<tarnwick::SwordHitArea> SwordHitArea;
    /// Also stops hammers, but the bearer is knocked down.
    bool BlockHammers = false;
    bool DestroyProjectilesOnImpact = false;
    bool BounceWeaponOnEnvironmentImpact = true;
    /// For thrusts: a wall also throws the weapon back if its point is already inside when the attack begins. The
    /// ground does not, while the robot leans forward in a dash or in flight.
    bool BounceIfAttackStartsInWall = false;
    bool IsMindSpaceWeapon = false;

    static void Describe(TypeOf<SwordBlockArea>& type);

    /// True if this peer stops the striker's blade when the bearer parries it. The server always does. In co-op, a
    /// player's client calculates the player's fights with enemies, so it also stops the blades.
    static bool DecidesParry(const FirstPersonMover& bearer, const FirstPersonMover& striker);

    FirstPersonMover* GetOwner() const;
    /// True if its bearer has that weapon equipped.
    bool IsWeaponType(WeaponType weaponType) const;
    /// Returns true if it has stopped that attack for this tick.
    bool TryProcessBlockCollision(MeleeImpactArea& otherMeleeImpactArea, const Vector3& impactDirection);
    bool TryProcessBlockCollision(BladeCutArea& otherBladeCutArea);

    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;

private:
    FirstPersonMover* getAliveOwner() const;
    bool tryBlockHammer(HammerImpactMeleeArea& hammer, const Vector3& impactDirection);
    void showEnvironmentImpact(const FirstPersonMover& owner, const Vector3& impactPoint);

    double _lastEnvironmentImpactTime = -1;
};

} // namespace tarnwick
