#include "robot/character/humanoid/Arsenal.h"
#include "combat/effects/FireManager.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/WeaponManager.h"
#include "combat/weapons/WeaponModel.h"
#include "flow/GameModeManager.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

// --- What it carries ---

void Arsenal::OnModelReady()
{
    if (WeaponModel* sword = findSword())
    {
        _swordBlockArea = sword->FindBelow<SwordBlockArea>(Look::Everywhere);
        if (_swordBlockArea)
            _originalSwordBlockAreaScale = _swordBlockArea->Self().LocalScale().X;
    }
    model()->SetAllWeaponModelsInactive();
}

bool Arsenal::Has(WeaponType weaponType) const
{
    return std::ranges::find(_equippedWeapons, weaponType) != _equippedWeapons.end();
}

void Arsenal::RefreshWeapons()
{
    static constexpr std::pair<UpgradeType, WeaponType> unlocked[] = {
        {UpgradeType::SwordUnlock, WeaponType::Sword},
        {UpgradeType::BowUnlock, WeaponType::Bow},
        {UpgradeType::Hammer, WeaponType::Hammer},
        {UpgradeType::FireGrenade, WeaponType::Grenade},
        {UpgradeType::SpearUnlock, WeaponType::Spear},
        {UpgradeType::ShieldSize, WeaponType::Shield},
        {UpgradeType::DualWieldingSwordHammer, WeaponType::DualSword},
        {UpgradeType::DualWieldingSwordHammer, WeaponType::DualHammer},
    };
    for (const auto& [upgradeType, weaponType] : unlocked)
    {
        const WeaponModel* weapon = model()->GetWeaponModel(weaponType);
        if (weapon && !weapon->IsWeaponDropped() && _robot.HasUpgrade(upgradeType) && !Has(weaponType))
            _equippedWeapons.push_back(weaponType);
    }

    if (Has(WeaponType::Sword) || Has(WeaponType::DualSword))
        if (WeaponModel* sword = findSword(); sword && !sword->IsWeaponDropped())
        {
            const bool burns = Has(WeaponType::Sword) && _robot.HasUpgrade(UpgradeType::FireSword);
            sword->SetFireSpreadDefinition(burns ? fireOf(UpgradeType::FireSword) : nullptr);
            sword->ReplaceModelWithVariantMatching(burns, GameModeManager::UsesMultiplayerSpeedMultiplier(),
                                                   model()->GetFavouriteColor(), false);
        }
    if (WeaponModel* hammer = weaponInUse(WeaponType::Hammer))
    {
        const float size = upgrades()->GetUpgradedFloat(UpgradeType::Hammer, 1);
        hammer->Self().SetLocalScale(Vector3::One() * size);
        configureWeaponForFireOrEMPDamage(*hammer, UpgradeType::FireHammer, UpgradeType::EmpHammer);
    }
    if (WeaponModel* spear = weaponInUse(WeaponType::Spear))
        configureWeaponForFireOrEMPDamage(*spear, UpgradeType::FireSpear, UpgradeType::EMPSpear);
    const auto* shieldSize = _robot.GetUpgrade<ShieldSizeUpgrade>(UpgradeType::ShieldSize);
    if (WeaponModel* shield = weaponInUse(WeaponType::Shield); shield && shieldSize)
        shield->Self().SetLocalScale(shieldSize->ShieldScale);
    if (const auto* block = _robot.GetUpgrade<BlockSwordsUpgrade>(UpgradeType::BlockSwords); block && _swordBlockArea)
    {
        Vector3 scale = _swordBlockArea->Self().LocalScale();
        scale.X = block->BlockAreaScale * _originalSwordBlockAreaScale;
        _swordBlockArea->Self().SetLocalScale(scale);
    }
}

WeaponModel* Arsenal::findSword() const
{
    WeaponModel* sword = model()->GetWeaponModel(WeaponType::Sword);
    return sword ? sword : model()->GetWeaponModel(WeaponType::DualSword);
}

WeaponModel* Arsenal::weaponInUse(WeaponType weaponType) const
{
    return Has(weaponType) ? model()->GetWeaponModel(weaponType) : nullptr;
}

const FireSpreadDefinition* Arsenal::fireOf(UpgradeType upgradeType) const
{
    const auto* fire = _robot.GetUpgrade<FireUpgrade>(upgradeType);
    const FireManager* fires = FireManager::Instance();
    return fire && fires ? fires->GetFireSpreadDefinition(fire->FireType) : nullptr;
}

void Arsenal::configureWeaponForFireOrEMPDamage(WeaponModel& weapon, UpgradeType fireUpgradeType,
                                                UpgradeType empUpgradeType)
{
    const bool burns = _robot.HasUpgrade(fireUpgradeType), stuns = _robot.HasUpgrade(empUpgradeType);
    if (burns || stuns)
        weapon.ReplaceModelWithVariantMatching(burns, GameModeManager::UsesMultiplayerSpeedMultiplier(),
                                               model()->GetFavouriteColor(), stuns);
    weapon.SetFireSpreadDefinition(burns ? fireOf(fireUpgradeType) : nullptr);
    if (const auto* emp = _robot.GetUpgrade<EMPUpgrade>(empUpgradeType))
        weapon.SetIsEMPDamage(true, emp->StunDuration);
}

// --- The one in its hand ---

void Arsenal::EquipInitialWeapon()
{
    if (_currentWeaponToInitialize != WeaponType::None)
        Equip(std::exchange(_currentWeaponToInitialize, WeaponType::None), true);
    if (_currentWeapon == WeaponType::None && !_equippedWeapons.empty() && _equippedWeapons[0] != WeaponType::Shield)
        Equip(_equippedWeapons[0], true);
    if (_currentWeapon != WeaponType::None)
        return;
    RefreshAnimator();
    model()->SetAllWeaponModelsInactive();
}

void Arsenal::Equip(WeaponType weaponType, bool /*checkForWeaponAttackCooldown*/)
{
    if (!_robot.IsInitialized() || !model())
    {
        _currentWeaponToInitialize = weaponType;
        return;
    }
    if (weaponType == _currentWeapon || (weaponType != WeaponType::None && !Has(weaponType)))
        return;
    NotYet(); // a swing that is under way makes it wait
    if (FirstPersonMoverState* shared = ownState())
        shared->EquippedWeaponType = weaponType;
    _its.Melee.TurnDamageOff();
    _currentWeapon = weaponType;
    _currentWeaponModel = model()->GetWeaponModel(weaponType);
    model()->SetAllWeaponModelsInactive();
    model()->ShowAllWeaponModelsForType(weaponType);
    RefreshAdditionalModels();
    RefreshAnimator();
}

void Arsenal::RefreshAdditionalModels()
{
    const WeaponModel* weapon = _currentWeaponModel;
    if (!weapon || weapon->ShowAdditionalType == WeaponType::None || !Has(weapon->ShowAdditionalType))
        return;
    const std::vector<WeaponModel*> shown = model()->ShowAllWeaponModelsForType(weapon->ShowAdditionalType);
    if (!shown.empty())
        _secondaryWeaponModel = *shown[0];
}

void Arsenal::RefreshAnimator()
{
    if (!_robot.IsAlive() || !model())
        return;
    CharacterModel& body = *model();
    const WeaponType weapon = _currentWeapon;
    const bool isDual = weapon == WeaponType::DualSword || weapon == WeaponType::DualHammer;
    if (const WeaponManager* weapons = WeaponManager::Instance())
        body.SetUpperAnimator(isDual                         ? weapons->GetDualSwordHammerUpperBodyAnimator(false)
                              : weapon == WeaponType::Spear  ? weapons->GetSpearUpperBodyAnimator()
                              : weapon == WeaponType::Hammer ? weapons->GetHammerUpperBodyAnimator()
                                                             : weapons->GetDefaultUpperBodyAnimator());
    RefreshCamera();
    body.SetUpperBool("HasBow", weapon == WeaponType::Bow);
    body.SetUpperBool("HasHammer", weapon == WeaponType::Hammer);
    body.SetUpperBool("HasSword", weapon == WeaponType::Sword);
    body.SetUpperBool("HasSpear", weapon == WeaponType::Spear);
    body.SetUpperBool("HasShield", weapon == WeaponType::Spear && Has(WeaponType::Shield));
    body.SetUpperBool("HasDualWielding", isDual);
    body.SetUpperFloat("AttackSpeed", _its.Melee.GetAttackSpeed());
    body.SetLegsFloat("AttackSpeed", _its.Melee.GetAttackSpeed());
}

} // namespace tarnwick
