#pragma once
#include "combat/WeaponType.h"
#include "core/foundation/Unfinished.h"
#include "net/schema/UpgradeType.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class FireSpreadDefinition;
class SwordBlockArea;
class WeaponModel;

/// The weapons that it carries, and the one in its hand.
class Arsenal : public Faculty
{
public:
    using Faculty::Faculty;

    void OnModelReady();
    /// What it carries, and what each weapon does, follows from its upgrades.
    void RefreshWeapons();
    /// Once it has its upgrades.
    void EquipInitialWeapon();

    bool Has(WeaponType weaponType) const;
    WeaponType Equipped() const { return _currentWeapon; }
    /// May be none.
    WeaponModel* InHand() const { return _currentWeaponModel; }
    /// Shown with it: a second weapon, or a shield.
    WeaponModel* Secondary() const { return _secondaryWeaponModel; }
    void Equip(WeaponType weaponType, bool checkForWeaponAttackCooldown);
    void TryChangeWeapon(const CommandStep&) { NotYet(); }
    bool IsWaitingToSwitch() const
    {
        NotYet();
        return false;
    }

    // What is seen of the one in its hand.
    void RefreshAdditionalModels();
    void RefreshAnimator();
    void RefreshCamera() { NotYet(); }

    void Listen() override { listen("EquippedWeaponType", &Arsenal::onEquippedWeaponTypeChanged); }

private:
    WeaponModel* findSword() const;
    WeaponModel* weaponInUse(WeaponType weaponType) const;
    const FireSpreadDefinition* fireOf(UpgradeType upgradeType) const;
    void configureWeaponForFireOrEMPDamage(WeaponModel& weapon, UpgradeType fireUpgradeType,
                                           UpgradeType empUpgradeType);
    void onEquippedWeaponTypeChanged() { NotYet(); }

    /// In the order in which it got them.
    std::vector<WeaponType> _equippedWeapons;
    WeaponType _currentWeapon = WeaponType::None, _currentWeaponToInitialize = WeaponType::None;
    Ref<WeaponModel> _currentWeaponModel, _secondaryWeaponModel;
    Ref<SwordBlockArea> _swordBlockArea;
    float _originalSwordBlockAreaScale = 1;
};

} // namespace tarnwick
