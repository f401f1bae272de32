#pragma once
#include "combat/weapons/WeaponKind.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class AnimatorController;
class FireSpreadDefinition;
class SwordBlockArea;
class WeaponModel;

/// The weapons that it has, and the one in its hand.
class Arsenal : public Faculty
{
public:
    using Faculty::Faculty;

    void OnModelReady();
    /// Updates its weapons, and what each of them does, from its upgrades.
    void RefreshWeapons();
    /// Call this once it has its upgrades.
    void EquipInitialWeapon();
    /// Call this after later changes of its upgrades. An empty hand takes the weapon that they have brought.
    void TakeNewWeapon();

    bool Has(WeaponType weaponType) const;
    WeaponType Equipped() const { return _currentWeapon; }
    /// Properties of the weapon in its hand.
    const WeaponKind& Kind() const { return _kinds[_currentWeapon]; }
    /// Can be null.
    WeaponModel* InHand() const { return _currentWeaponModel; }
    /// Shown together with the weapon in its hand: a second weapon, or a shield.
    WeaponModel* Secondary() const { return _secondaryWeaponModel; }
    WeaponType LastEquipped() const { return _lastNotNoneEquippedWeapon; }
    bool CarriesAny() const { return !_equippedWeapons.empty(); }
    bool IsDualWielding() const { return Kind().Moves == WeaponMoves::DualWielding; }
    /// The weapon that it can continue to fight with after losing its left arm, or `None`.
    WeaponType FindOneHanded() const;
    /// With `checkForWeaponAttackCooldown`, a robot that has just attacked changes its weapon when the stroke is over.
    /// `serverFrame` is the time of the change; a negative value means now.
    void Equip(WeaponType weaponType, bool checkForWeaponAttackCooldown, int serverFrame = -1);
    void TryChangeWeapon(const CommandStep& step);
    bool IsWaitingToSwitch() const { return _currentWeaponToSwitchToAfterWait != WeaponType::None; }
    /// Drops the weapon for good: it falls to the ground.
    void Drop(WeaponType weaponType);
    /// Drops everything that a robot cannot hold without that arm.
    void DropAllThatNeed(bool WeaponKind::*arm);

    // The visible weapon.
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
    /// Its plates take the robot's colour.
    void paint(const WeaponModel& weapon) const;
    bool isCoolingDown(int serverFrame) const;
    void putInHand(WeaponType weaponType);
    void equipNext(int serverFrame);
    void tellOfLostWeapon(WeaponType weaponType) const;
    std::shared_ptr<AnimatorController> chooseAnimator() const;
    void flagWeapon(Animator& animator) const;
    void onEquippedWeaponTypeChanged();

    const WeaponKinds& _kinds = WeaponKinds::All();
    /// Ordered by when it got them, and when it lost them.
    std::vector<WeaponType> _equippedWeapons, _droppedWeapons;
    WeaponType _lastNotNoneEquippedWeapon = WeaponType::None, _currentWeaponToSwitchToAfterWait = WeaponType::None;
    double _lastWeaponSwitchTime = 0;
    WeaponType _currentWeapon = WeaponType::None, _currentWeaponToInitialize = WeaponType::None,
               _newWeapon = WeaponType::None;
    Ref<WeaponModel> _currentWeaponModel, _secondaryWeaponModel;
    Ref<SwordBlockArea> _swordBlockArea;
    float _originalSwordBlockAreaScale = 1;
};

} // namespace tarnwick
