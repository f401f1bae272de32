#include "robot/character/humanoid/Arsenal.h"
#include "ai/AISwordsmanController.h"
#include "combat/effects/FireManager.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/WeaponManager.h"
#include "combat/weapons/WeaponModel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/UpgradeCollection.h"
#include "voxel/ReplaceVoxelColor.h"

namespace tarnwick
{

// --- Its weapons ---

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
    for (const WeaponKind& kind : _kinds.Each())
    {
        const WeaponModel* weapon = model()->GetWeaponModel(kind.Type);
        if (!weapon || weapon->IsWeaponDropped() || !_robot.HasUpgrade(kind.Upgrade) || Has(kind.Type))
            continue;
        _equippedWeapons.push_back(kind.Type);
        if (_newWeapon == WeaponType::None && kind.Use != WeaponUse::Companion)
            _newWeapon = kind.Type;
    }

    if (Has(WeaponType::Sword) || Has(WeaponType::DualSword))
        if (WeaponModel* sword = findSword(); sword && !sword->IsWeaponDropped())
        {
            const bool burns = Has(WeaponType::Sword) && _robot.HasUpgrade(UpgradeType::FireSword);
            sword->SetFireSpreadDefinition(burns ? fireOf(UpgradeType::FireSword) : nullptr);
            sword->ReplaceModelWithVariantMatching(
                {.IsOnFire = burns, .IsMultiplayer = GameModeManager::UsesMultiplayerSpeedMultiplier()},
                model()->GetFavouriteColor());
        }
    if (WeaponModel* hammer = weaponInUse(WeaponType::Hammer))
        hammer->Self().SetLocalScale(Vector3::One() * upgrades()->GetUpgradedFloat(UpgradeType::Hammer, 1));
    for (const WeaponKind& kind : _kinds.Each()) // except the sword, which is done already
        if (WeaponModel* weapon = kind.Type == WeaponType::Sword ? nullptr : weaponInUse(kind.Type))
        {
            if (kind.FireUpgrade != UpgradeType::None || kind.EMPUpgrade != UpgradeType::None)
                configureWeaponForFireOrEMPDamage(*weapon, kind.FireUpgrade, kind.EMPUpgrade);
            paint(*weapon);
        }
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
        weapon.ReplaceModelWithVariantMatching(
            {.IsOnFire = burns, .IsMultiplayer = GameModeManager::UsesMultiplayerSpeedMultiplier(), .IsEMP = stuns},
            model()->GetFavouriteColor());
    weapon.SetFireSpreadDefinition(burns ? fireOf(fireUpgradeType) : nullptr);
    if (const auto* emp = _robot.GetUpgrade<EMPUpgrade>(empUpgradeType))
        weapon.SetIsEMPDamage(true, emp->StunDuration);
}

void Arsenal::paint(const WeaponModel& weapon) const
{
    const WeaponManager* weapons = WeaponManager::Instance();
    const Colour favourite = model()->GetFavouriteColor();
    if (weapons && favourite != Colour::Clear())
        for (Volume* voxels : weapon.Self().AllBelow<Volume>(Look::Everywhere))
            ReplaceVoxelColor::ReplaceColors(*voxels, weapons->DefaultPatternColor, favourite, false);
}

WeaponType Arsenal::FindOneHanded() const
{
    for (const WeaponKind& kind : _kinds.Each())
        if (kind.IsOneHanded && Has(kind.Type))
            return kind.Type;
    return WeaponType::None;
}

void Arsenal::DropAllThatNeed(bool WeaponKind::*arm)
{
    for (const WeaponKind& kind : _kinds.Each())
        if (kind.*arm)
            Drop(kind.Type);
}

void Arsenal::Drop(WeaponType weaponType)
{
    if (std::erase(_equippedWeapons, weaponType) > 0)
        _droppedWeapons.push_back(weaponType);
    if (WeaponModel* weapon = model() ? model()->GetWeaponModel(weaponType) : nullptr)
        weapon->DropWeapon();
    if (_currentWeaponToSwitchToAfterWait == weaponType) // otherwise it would wait for this weapon forever
        _currentWeaponToSwitchToAfterWait = WeaponType::None;
    if (_currentWeapon == weaponType && _robot.IsAlive() && !_its.LimbLoss.IsMortallyWounded())
        Equip(WeaponType::None, false);
}

// --- The weapon in its hand ---

void Arsenal::EquipInitialWeapon()
{
    if (_currentWeaponToInitialize != WeaponType::None)
        Equip(std::exchange(_currentWeaponToInitialize, WeaponType::None), true);
    if (_currentWeapon == WeaponType::None && !_equippedWeapons.empty() &&
        _kinds[_equippedWeapons[0]].Use != WeaponUse::Companion)
        Equip(_equippedWeapons[0], true);
    _newWeapon = WeaponType::None;
    if (_currentWeapon != WeaponType::None)
        return;
    RefreshAnimator();
    model()->SetAllWeaponModelsInactive();
}

void Arsenal::TakeNewWeapon()
{
    const WeaponType weapon = std::exchange(_newWeapon, WeaponType::None);
    // A robot that is being built gets its weapon from the station.
    if (weapon == WeaponType::None || _currentWeapon != WeaponType::None || !model() ||
        model()->IsModelTemporarilyHidden())
        return;
    if (state() && !_robot.IsOwner())
        onEquippedWeaponTypeChanged(); // the owner's choice may have arrived before the weapon
    else
        Equip(weapon, true);
}

void Arsenal::Equip(WeaponType weaponType, bool checkForWeaponAttackCooldown, int serverFrame)
{
    if (!_robot.IsInitialized() || !model() ||
        (_robot.IsDetached() && !GameModeManager::IsOnTitleScreen() &&
         !GameModeManager::IsInLevelEditorOrTakingScreenshots()))
    {
        _currentWeaponToInitialize = weaponType;
        return;
    }
    if (weaponType != WeaponType::None && !Has(weaponType))
    {
        if (_robot.IsMainPlayer() && _robot.HasUpgrade(_kinds[weaponType].Upgrade))
            tellOfLostWeapon(weaponType);
        return;
    }
    if (weaponType == _currentWeapon)
        return;
    // Only a peer that executes the robot's commands can put off the change. The others show what it holds.
    if (weaponType != WeaponType::None && checkForWeaponAttackCooldown && TheSession().IsRunning() &&
        (_robot.IsOwner() || _robot.HasLocalControl()) &&
        isCoolingDown(serverFrame < 0 ? Time().ServerFrame : serverFrame))
    {
        _currentWeaponToSwitchToAfterWait = weaponType;
        return;
    }
    _currentWeaponToSwitchToAfterWait = WeaponType::None;
    putInHand(weaponType);
}

bool Arsenal::isCoolingDown(int serverFrame) const
{
    const int wait = RoundToInt(std::max(0.66f, _its.Melee.GetWeaponDisabledTimeAfterCut()) / Time().Step);
    // 0 means that there was no attack.
    auto isRecent = [&](int frame) { return frame > 0 && serverFrame - frame < wait; };
    return isRecent(_its.Melee.GetLatestAttackServerFrame()) || isRecent(_its.Ranged.GetLatestArrowServerFrame()) ||
           _its.Abilities.IsUsing(UpgradeType::FlameBreath);
}

void Arsenal::putInHand(WeaponType weaponType)
{
    if (FirstPersonMoverState* shared = ownState())
        shared->EquippedWeaponType = weaponType;
    if (_its.Flight.IsEngaged() && _its.Melee.IsSwinging())
        model()->PlayUpper("Idle_Sword");
    _its.Melee.TurnDamageOff();
    _currentWeapon = weaponType;
    _currentWeaponModel = model()->GetWeaponModel(weaponType);
    _lastWeaponSwitchTime = Time().Now;
    if (weaponType != WeaponType::None)
        _lastNotNoneEquippedWeapon = weaponType;
    RefreshVisibility();
    if (AISwordsmanController* ai = _robot.Find<AISwordsmanController>(); ai && ai->IsActiveAndEnabled())
        ai->OnWeaponSwitchedTo(weaponType);
    RefreshAnimator();
    _its.Melee.SetIdleHammerRight(0.5f);
    _its.Ranged.StopSlowMoAiming();
    _its.Ranged.PutAwayGrenade();
    if (weaponType != WeaponType::Bow)
        _its.Ranged.UnEquipNockedArrow();
    tellPlayer(GlobalEvents::PlayerWeaponChanged);
}

void Arsenal::TryChangeWeapon(const CommandStep& step)
{
    if (!step.IsFirstExecution)
        return;
    if (IsWaitingToSwitch())
        Equip(_currentWeaponToSwitchToAfterWait, true, step.ServerFrame);
    // The server has not accepted its player's change of weapon.
    if (const FirstPersonMoverState* shared = state(); shared && !_robot.IsOwner() &&
                                                       shared->EquippedWeaponType.As<WeaponType>() != _currentWeapon &&
                                                       Time().Now - _lastWeaponSwitchTime > 1)
        Equip(shared->EquippedWeaponType.As<WeaponType>(), true, step.ServerFrame);
    const FPMoveCommandInput& keys = step.Input;
    const bool isDown[] = {keys.Weapon1, keys.Weapon2, keys.Weapon3, keys.Weapon4, keys.Weapon5};
    for (int number = 1; number <= 5; ++number)
        if (isDown[number - 1])
            for (const WeaponKind& kind : _kinds.Each())
                if (kind.KeyNumber == number)
                    Equip(kind.Type, true, step.ServerFrame);
    if (keys.NextWeapon)
        equipNext(step.ServerFrame);
}

void Arsenal::equipNext(int serverFrame)
{
    std::vector<WeaponType> choices = _equippedWeapons;
    std::erase_if(choices, [this](WeaponType choice) { return _kinds[choice].Use == WeaponUse::Companion; });
    if (choices.empty())
        return;
    if (choices.size() == 1 && !_droppedWeapons.empty() && _robot.IsMainPlayer())
        tellOfLostWeapon(_droppedWeapons[0]);
    auto next = std::ranges::find(choices, _currentWeapon);
    if (next == choices.end() || ++next == choices.end())
        next = choices.begin();
    Equip(*next, true, serverFrame);
}

void Arsenal::tellOfLostWeapon(WeaponType weaponType) const
{
    if (weaponType == WeaponType::Bow)
        DispatchEvent(GlobalEvents::PlayerTriedToChangeToDroppedBow);
    else if (weaponType == WeaponType::Hammer)
        DispatchEvent(GlobalEvents::PlayerTriedToChangeToHammerWithNoArm);
}

void Arsenal::Listen(FirstPersonMoverState& state)
{
    listen(state.EquippedWeaponType, &Arsenal::onEquippedWeaponTypeChanged);
}

void Arsenal::onEquippedWeaponTypeChanged()
{
    if (const FirstPersonMoverState* shared = state(); shared && !_robot.IsOwner())
        Equip(shared->EquippedWeaponType.As<WeaponType>(), false);
}

// --- Appearance ---

void Arsenal::RefreshVisibility()
{
    if (!model())
        return;
    model()->SetAllWeaponModelsInactive();
    model()->ShowAllWeaponModelsForType(_currentWeapon);
    RefreshAdditionalModels();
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

std::shared_ptr<AnimatorController> Arsenal::chooseAnimator() const
{
    const WeaponManager& weapons = *WeaponManager::Instance();
    switch (Kind().Moves)
    {
    case WeaponMoves::DualWielding:
        return weapons.GetDualSwordHammerUpperBodyAnimator(_robot.HasLegDamageInBothLegs());
    case WeaponMoves::Spear:
        return weapons.GetSpearUpperBodyAnimator();
    case WeaponMoves::Hammer:
        return weapons.GetHammerUpperBodyAnimator();
    case WeaponMoves::Default:
        break;
    }
    return _robot.OverrideDefaultUpperBodyAnimator ? _robot.OverrideDefaultUpperBodyAnimator
                                                   : weapons.GetDefaultUpperBodyAnimator();
}

void Arsenal::flagWeapon(Animator& animator) const
{
    for (const WeaponKind& kind : _kinds.Each())
        if (!kind.AnimatorFlag.empty())
            animator.SetBool(kind.AnimatorFlag, kind.AnimatorFlag == Kind().AnimatorFlag);
}

void Arsenal::RefreshCamera()
{
    if (Animator* camera = cameraAnimator(); camera && camera->IsActiveAndEnabled())
        flagWeapon(*camera);
}

void Arsenal::RefreshAnimator()
{
    if (!_robot.IsAlive() || !model())
        return;
    CharacterModel& body = *model();
    const std::shared_ptr<AnimatorController> before = body.GetUpperAnimationController();
    if (WeaponManager::Instance())
        body.SetUpperAnimator(chooseAnimator());
    // A new controller starts with the robot on its feet.
    if (body.GetUpperAnimationController() != before && _its.Knockdown.IsLying())
        body.PlayUpper(_its.Knockdown.IsFalling() ? "FallDown" : "Fallen");
    RefreshCamera();
    if (body.UpperAnimator)
        flagWeapon(*body.UpperAnimator);
    body.SetUpperBool("HasShield", _currentWeapon == WeaponType::Spear && Has(WeaponType::Shield));
    body.SetUpperBool("IsMindSpace", _robot.IsMindSpaceCharacter);
    body.SetUpperFloat("AttackSpeed", _its.Melee.GetAttackSpeed());
    body.SetLegsFloat("AttackSpeed", _its.Melee.GetAttackSpeed());
}

} // namespace tarnwick
