#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "story/space/weapons/BattleCruiserWeaponType.h"

namespace tarnwick
{

class BattleCruiserController;
class BattleCruiserMountedWeapon;
class BattleCruiserShields;

/// The body of a ship, with everything that is mounted on it. It leans into turns; the ship object itself does not.
class BattleCruiserCharacterModel : public Component
{
public:
    std::vector<Ref<BattleCruiserMountedWeapon>> Weapons;
    // Each of these may be null.
    Ref<BattleCruiserShields> Shield, BackupShield;
    Ref<Object> EngineTopTransform, EngineBottomTransform;
    /// Without this, no repair robot appears.
    Ref<Object> RepairRobotSpawnPosition;
    Ref<Object> DashVFX;
    std::vector<Ref<Object>> DisableOnDeath;

    static void Describe(TypeOf<BattleCruiserCharacterModel>& type);

    void Initialize(BattleCruiserController& owner);
    /// The shields that have power, primary ones first. Null if the hull is unprotected.
    BattleCruiserShields* GetShields() const;

    // Weapons. Each one belongs to either the primary or the secondary attack key.
    float GetEnergyCostToActivateInactiveWeapons(bool isPrimaryAttack) const;
    /// Fires all weapons that are ready, starting with the one that has waited longest.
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
