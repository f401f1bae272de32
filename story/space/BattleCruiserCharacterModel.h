#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "story/space/weapons/BattleCruiserWeaponType.h"

namespace tarnwick
{

class BattleCruiserController;
class BattleCruiserMountedWeapon;
class BattleCruiserShields;

/// The body of a ship, with all that is mounted on it. It leans into turns by itself; the ship below it does not.
class BattleCruiserCharacterModel : public Component
{
public:
    std::vector<Ref<BattleCruiserMountedWeapon>> Weapons;
    // Each may be none.
    Ref<BattleCruiserShields> Shield, BackupShield;
    Ref<Object> EngineTopTransform, EngineBottomTransform;
    /// Without one nobody mends the ship.
    Ref<Object> RepairRobotSpawnPosition;
    Ref<Object> DashVFX;
    std::vector<Ref<Object>> DisableOnDeath;

    static void Describe(TypeOf<BattleCruiserCharacterModel>& type);

    void Initialize(BattleCruiserController& owner);
    /// The one that has power, the primary one first. Null when the hull is bare.
    BattleCruiserShields* GetShields() const;

    // Weapons; each answers to the primary or to the secondary key.
    float GetEnergyCostToActivateInactiveWeapons(bool isPrimaryAttack) const;
    /// Those that can, the one that has waited longest first.
    void FireAllWeapons(bool isPrimaryAttack, bool isKeyHeld);
    bool IsFiringAnyWeapon(bool isPrimaryAttack) const;
    bool IsAnyWeaponReadyToFire(bool isPrimaryAttack) const;
    void SetWeaponsAttackKeyHeld(bool attackKeyHeld, bool secondaryAttackKeyHeld);

    void SetDashVFXVisible(bool value);
    void OnOwnerDied();

private:
    std::vector<BattleCruiserMountedWeapon*> weaponsInFiringOrder(bool isPrimaryAttack) const;
    void refuseLaser();

    std::vector<BattleCruiserWeaponType> _weaponsAlreadyFired;
};

} // namespace tarnwick
