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

/// The volume around a blade or a shield that stops the weapons of others, and by which its own blade bounces off
/// walls. It says that two weapons have met; what that does to them, the robots decide.
class SwordBlockArea : public Component
{
public:
    /// Of a shield: the voxels that are cut in place of its bearer. Only a hit on those is blocked then.
    Ref<MechBodyPart> ShieldingBodyPart;
    /// Of the same weapon. Whoever owns that holds this.
    Ref<tarnwick::SwordHitArea> SwordHitArea;
    /// It stops a hammer too, but its bearer is knocked down.
    bool BlockHammers = false;
    bool DestroyProjectilesOnImpact = false;
    bool BounceWeaponOnEnvironmentImpact = true;
    bool IsMindSpaceWeapon = false;

    static void Describe(TypeOf<SwordBlockArea>& type);

    FirstPersonMover* GetOwner() const;
    /// Whether its bearer has that weapon in his hand.
    bool IsWeaponType(WeaponType weaponType) const;
    /// True when it has stopped that attack for this tick.
    bool TryProcessBlockCollision(MeleeImpactArea& otherMeleeImpactArea, const Vector3& impactDirection);
    bool TryProcessBlockCollision(BladeCutArea& otherBladeCutArea);

    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;

private:
    FirstPersonMover* getAliveOwner() const;
    bool tryBlockHammer(const HammerImpactMeleeArea& hammer, const Vector3& impactDirection);
    void showEnvironmentImpact(const FirstPersonMover& owner, const Vector3& impactPoint);

    double _lastEnvironmentImpactTime = -1;
};

} // namespace tarnwick
