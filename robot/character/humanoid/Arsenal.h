#pragma once
#include "combat/weapons/WeaponKind.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class AnimatorController;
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
    /// What the one in its hand can do.
    const WeaponKind& Kind() const { return _kinds[_currentWeapon]; }
    /// May be none.
    WeaponModel* InHand() const { return _currentWeaponModel; }
    /// Shown with it: a second weapon, or a shield.
    WeaponModel* Secondary() const { return _secondaryWeaponModel; }
    WeaponType LastEquipped() const { return _lastNotNoneEquippedWeapon; }
    bool CarriesAny() const { return !_equippedWeapons.empty(); }
    bool IsDualWielding() const { return Kind().Moves == WeaponMoves::DualWielding; }
    /// The one with which it fights on when it loses its left arm, or none.
    WeaponType FindOneHanded() const;
    /// With the check, it waits until the last stroke is over. A frame below zero is the present one.
    void Equip(WeaponType weaponType, bool checkForWeaponAttackCooldown, int serverFrame = -1);
    void TryChangeWeapon(const CommandStep& step);
    bool IsWaitingToSwitch() const { return _currentWeaponToSwitchToAfterWait != WeaponType::None; }
    /// For good: it falls to the floor.
    void Drop(WeaponType weaponType);
    /// All that a robot cannot hold without that arm.
    void DropAllThatNeed(bool WeaponKind::*arm);

    // What is seen of the one in its hand.
    void RefreshVisibility();
    void RefreshAdditionalModels();
    void RefreshAnimator();
    void RefreshCamera();

    void Listen(FirstPersonMoverState& state) override;

private:
    WeaponModel* findSword() const;
    WeaponModel* weaponInUse(WeaponType weaponType) const;
    const FireSpreadDefinition* fireOf(UpgradeType upgradeType) const;
    void configureWeaponForFireOrEMPDamage(WeaponModel& weapon, UpgradeType fireUpgradeType,
                                           UpgradeType empUpgradeType);
    bool isCoolingDown(int serverFrame) const;
    void putInHand(WeaponType weaponType);
    void equipNext(int serverFrame);
    void tellOfLostWeapon(WeaponType weaponType) const;
    std::shared_ptr<AnimatorController> chooseAnimator() const;
    void flagWeapon(Animator& animator) const;
    void onEquippedWeaponTypeChanged();

    const WeaponKinds& _kinds = WeaponKinds::All();
    /// In the order in which it got them, and lost them.
    std::vector<WeaponType> _equippedWeapons, _droppedWeapons;
    WeaponType _lastNotNoneEquippedWeapon = WeaponType::None, _currentWeaponToSwitchToAfterWait = WeaponType::None;
    double _lastWeaponSwitchTime = 0;
    WeaponType _currentWeapon = WeaponType::None, _currentWeaponToInitialize = WeaponType::None;
    Ref<WeaponModel> _currentWeaponModel, _secondaryWeaponModel;
    Ref<SwordBlockArea> _swordBlockArea;
    float _originalSwordBlockAreaScale = 1;
};

} // namespace tarnwick
