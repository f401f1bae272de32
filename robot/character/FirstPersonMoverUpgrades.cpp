#include "ai/CharacterRegistry.h"
#include "ai/RobotProbes.h"
#include "combat/effects/FireManager.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/OwnedVolume.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/WeaponManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/BodyDamageKeeper.h"
#include "core/settings/UserSettings.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MatchPlayers.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/ArmorFitter.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

// --- Model ---

void FirstPersonMover::initializeCharacterModelAndUpgrades()
{
    if (!IsDetached() && _state->HasBeenKilled)
    {
        Net().Detach();
        Self().SetActive(false);
        return;
    }
    _hasInitializedCharacter = true;
    MatchPlayers& players = Neighbour<MatchPlayers>();
    const std::string playFabID = GetPlayFabID();
    bool needsConstruction = false;
    if (!_characterModel)
    {
        const CharacterModel* chosen = playFabID.empty() ? nullptr : players.GetCharacterModel(playFabID);
        if (!chosen && !CharacterModelTemplate)
            return;
        CreateCharacterModel(chosen ? *chosen : *CharacterModelTemplate);
        if (GameModeManager::UsesMultiplayerSpawnPoints() && IsPlayer())
        {
            _characterModel->DestroyConstructionProps();
            needsConstruction = !_state->HasConstructionFinished;
        }
    }
    if (HeldWeapon* sword = findSword())
    {
        _swordBlockArea = sword->FindBelow<SwordBlockArea>(Look::Everywhere);
        if (_swordBlockArea)
            _originalSwordBlockAreaScale = _swordBlockArea->Self().LocalScale().X;
    }
    _characterModel->SetAllWeaponModelsInactive();
    if (IsMainPlayer())
        Neighbour<BodyDamageKeeper>().ApplyDamageTo(*this);
    if (!playFabID.empty())
        if (std::optional<Colour> favourite = players.GetFavouriteColour(playFabID))
            _characterModel->OverridePatternColor(*favourite, false);
    if (_upgradeCollection)
        _upgradeCollection->InitializeUpgrades();
    RefreshUpgrades();
    equipInitialWeapon();
    showReplicatedState();
    if (needsConstruction)
    {
        HideBodyArmorAndWeapons();
        if (!_state->IsWaitingForConstruction && !_state->HasConstructionFinished)
            players.StartConstruction(*this);
    }
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->AddEventListener(GlobalEvents::UpgradeCompleted, this, &FirstPersonMover::onUpgradeCompleted);
    if (GameModeManager::IsMultiplayer())
        DisableAI();
}

void FirstPersonMover::CreateCharacterModel(const CharacterModel& characterModelTemplate)
{
    CharacterModel& model = App::Current().World.Instantiate(characterModelTemplate, Placement(Self()));
    _characterModel = model;
    model.Self().SetLocalPose({}, {});
    model.Self().SetLocalScale(Vector3::One());
    model.SetOwner(*this);
    model.CreateKickProbes(ScaleKickProbesWithCharacter ? Self().LocalScale().X : 1);
    model.SetObjectPusherActive(IsPlayerTeam);
    if (model.FloorCollider)
        _startFloorColliderY = model.FloorCollider->LocalPosition().Y;
    if (!IsPlayerTeam)
        model.DestroyConstructionProps();
    CharacterAnimationManager* animations = CharacterAnimationManager::Instance();
    if (animations && model.UpperAnimator)
        animations->CacheAnimationDurations(model.GetUpperAnimationController());
    if (KillOnHeadDamage)
        if (const MechBodyPart* head = headPart())
            _headArrayPositionsForLethalDamage =
                head->GetArrayPositionsOfCubeWithYOffsetFromParentConnectors(model.HeadLethalDamageOffsetFromNeck, 2);
}

const MechBodyPart* FirstPersonMover::headPart() const
{
    for (const MechBodyPart* part : Self().AllBelow<MechBodyPart>())
        if (part->PartType == MechBodyPartType::Head)
            return part;
    return nullptr;
}

HeldWeapon* FirstPersonMover::findSword() const
{
    HeldWeapon* sword = _characterModel->GetWeaponModel(WeaponType::Sword);
    return sword ? sword : _characterModel->GetWeaponModel(WeaponType::DualSword);
}

Vector3 FirstPersonMover::GetCenterOfChestPosition() const
{
    return _characterModel ? _characterModel->GetCenterOfChestPosition() : Position();
}

Object* FirstPersonMover::GetHeadTransform() const
{
    const MechBodyPart* head = headPart();
    return head ? head->Self().Parent() : nullptr;
}

Object* FirstPersonMover::GetNameTagAttachOverride() const
{
    if (_characterModel && _characterModel->HeadTopAttachPoint)
        return _characterModel->HeadTopAttachPoint;
    return Character::GetNameTagAttachOverride();
}

Vector3 FirstPersonMover::GetPositionForAIToAimAt(bool isRangedAttack) const
{
    if (_characterModel && _characterModel->TorsoTransform)
        return _characterModel->TorsoTransform->Position();
    return Character::GetPositionForAIToAimAt(isRangedAttack);
}

std::vector<Ref<Object>> FirstPersonMover::GetArmorTemplatesUsed() const
{
    return _characterModel ? _characterModel->GetArmorTemplatesUsed() : Character::GetArmorTemplatesUsed();
}

// --- Upgrades ---

bool FirstPersonMover::HasUpgrade(UpgradeType upgradeType) const
{
    return _upgradeCollection && _upgradeCollection->HasUpgrade(upgradeType);
}

UpgradeDescription* FirstPersonMover::upgrade(UpgradeType upgradeType) const
{
    return _upgradeCollection ? _upgradeCollection->GetUpgrade<UpgradeDescription>(upgradeType) : nullptr;
}

std::vector<UpgradeTypeAndLevel> FirstPersonMover::GetUpgradeTypesAndLevels() const
{
    return _upgradeCollection ? _upgradeCollection->GetUpgradeTypesAndLevels() : std::vector<UpgradeTypeAndLevel>();
}

void FirstPersonMover::onUpgradeCompleted(UpgradeDescription*) { RefreshUpgrades(); }

void FirstPersonMover::RefreshUpgrades()
{
    if (!IsAlive() || !_characterModel)
        return;
    if (_energySource && _upgradeCollection)
    {
        _energySource->SetMaxEnergy(_upgradeCollection->GetUpgradedInt(UpgradeType::EnergyCapacity, 1));
        _energySource->SetFillRateMultiplier(_upgradeCollection->GetUpgradedFloat(UpgradeType::EnergyRecharge, 1));
    }
    refreshWeapons();
    refreshArmor();
    refreshAbilities();
    if (const auto* resistance = GetUpgrade<FireResistanceUpgrade>(UpgradeType::FireResistance))
        for (MechBodyPart* part : Self().AllBelow<MechBodyPart>())
            part->SetFireSpreadMultiplier(resistance->SpreadMultiplier);
    RefreshSizeUpgrades();
    refreshVisibilityOfAdditionalWeaponModels();
    RefreshWeaponAnimatorProperties();
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->Dispatch<FirstPersonMover*>(GlobalEvents::UpgradesRefreshed, this);
}

void FirstPersonMover::refreshWeapons()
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
        const HeldWeapon* weapon = _characterModel->GetWeaponModel(weaponType);
        if (weapon && !weapon->IsWeaponDropped() && HasUpgrade(upgradeType) && !HasWeapon(weaponType))
            _equippedWeapons.push_back(weaponType);
    }

    if (HasWeapon(WeaponType::Sword) || HasWeapon(WeaponType::DualSword))
        if (HeldWeapon* sword = findSword(); sword && !sword->IsWeaponDropped())
        {
            const bool burns = HasWeapon(WeaponType::Sword) && HasUpgrade(UpgradeType::FireSword);
            sword->SetFireSpreadDefinition(burns ? fireOf(UpgradeType::FireSword) : nullptr);
            sword->ReplaceModelWithVariantMatching(burns, GameModeManager::UsesMultiplayerSpeedMultiplier(),
                                                   _characterModel->GetFavouriteColor(), false);
        }
    if (HeldWeapon* hammer = weaponInUse(WeaponType::Hammer))
    {
        const float size = _upgradeCollection->GetUpgradedFloat(UpgradeType::Hammer, 1);
        hammer->Self().SetLocalScale(Vector3::One() * size);
        configureWeaponForFireOrEMPDamage(*hammer, UpgradeType::FireHammer, UpgradeType::EmpHammer);
    }
    if (HeldWeapon* spear = weaponInUse(WeaponType::Spear))
        configureWeaponForFireOrEMPDamage(*spear, UpgradeType::FireSpear, UpgradeType::EMPSpear);
    const auto* shieldSize = GetUpgrade<ShieldSizeUpgrade>(UpgradeType::ShieldSize);
    if (HeldWeapon* shield = weaponInUse(WeaponType::Shield); shield && shieldSize)
        shield->Self().SetLocalScale(shieldSize->ShieldScale);
    if (const auto* block = GetUpgrade<BlockSwordsUpgrade>(UpgradeType::BlockSwords); block && _swordBlockArea)
    {
        Vector3 scale = _swordBlockArea->Self().LocalScale();
        scale.X = block->BlockAreaScale * _originalSwordBlockAreaScale;
        _swordBlockArea->Self().SetLocalScale(scale);
    }
}

HeldWeapon* FirstPersonMover::weaponInUse(WeaponType weaponType) const
{
    return HasWeapon(weaponType) ? _characterModel->GetWeaponModel(weaponType) : nullptr;
}

const FireSpreadDefinition* FirstPersonMover::fireOf(UpgradeType upgradeType) const
{
    const auto* fire = GetUpgrade<FireUpgrade>(upgradeType);
    const FireManager* fires = FireManager::Instance();
    return fire && fires ? fires->GetFireSpreadDefinition(fire->FireType) : nullptr;
}

void FirstPersonMover::configureWeaponForFireOrEMPDamage(HeldWeapon& weapon, UpgradeType fireUpgradeType,
                                                         UpgradeType empUpgradeType)
{
    const bool burns = HasUpgrade(fireUpgradeType), stuns = HasUpgrade(empUpgradeType);
    if (burns || stuns)
        weapon.ReplaceModelWithVariantMatching(burns, GameModeManager::UsesMultiplayerSpeedMultiplier(),
                                               _characterModel->GetFavouriteColor(), stuns);
    weapon.SetFireSpreadDefinition(burns ? fireOf(fireUpgradeType) : nullptr);
    if (const auto* emp = GetUpgrade<EMPUpgrade>(empUpgradeType))
        weapon.SetIsEMPDamage(true, emp->StunDuration);
}

void FirstPersonMover::refreshArmor()
{
    const bool isMultiplayer = GameModeManager::IsMultiplayer();
    if ((isMultiplayer && _hasAppliedArmorOnSpawnOrRefresh) || IsClone() ||
        (!GameModeManager::ShouldApplyArmorOnSpawnAndUpgradeRefresh() && !IsAIControlled()))
        return;
    if ((isMultiplayer || !IsMainPlayer()) && (IsPlayerTeam || !Neighbour<RunningGame>().DoEnemiesHaveArmor()) &&
        !HasUpgrade(UpgradeType::Armor) && (IsDetached() || !_state->SpawnWithArmor))
        return;
    _hasAppliedArmorOnSpawnOrRefresh = true;
    Neighbour<ArmorFitter>().ApplyArmorTo(*this, isMultiplayer);
}

void FirstPersonMover::RefreshSizeUpgrades()
{
    const auto* size = GetUpgrade<SizeUpgrade>(UpgradeType::Size);
    if (!size)
        return;
    Self().SetLocalScale(Vector3::One() * size->PlayerScale);
    _moveSpeedOverride = size->MoveSpeedOverride;
}

// --- Weapons ---

bool FirstPersonMover::HasWeapon(WeaponType weaponType) const
{
    return std::ranges::find(_equippedWeapons, weaponType) != _equippedWeapons.end();
}

void FirstPersonMover::equipInitialWeapon()
{
    if (_currentWeaponToInitialize != WeaponType::None)
        SetEquippedWeaponType(std::exchange(_currentWeaponToInitialize, WeaponType::None), true);
    if (_currentWeapon == WeaponType::None && !_equippedWeapons.empty() && _equippedWeapons[0] != WeaponType::Shield)
        SetEquippedWeaponType(_equippedWeapons[0], true);
    if (_currentWeapon != WeaponType::None)
        return;
    RefreshWeaponAnimatorProperties();
    _characterModel->SetAllWeaponModelsInactive();
}

void FirstPersonMover::SetEquippedWeaponType(WeaponType weaponType, bool /*checkForWeaponAttackCooldown*/)
{
    if (!_hasInitializedCharacter || !_characterModel)
    {
        _currentWeaponToInitialize = weaponType;
        return;
    }
    if (weaponType == _currentWeapon || (weaponType != WeaponType::None && !HasWeapon(weaponType)))
        return;
    if (IsOwner() && !IsDetached())
        _state->EquippedWeaponType = weaponType;
    turnMeleeWeaponDamageOff();
    _currentWeapon = weaponType;
    _currentWeaponModel = _characterModel->GetWeaponModel(weaponType);
    _characterModel->SetAllWeaponModelsInactive();
    _characterModel->ShowAllWeaponModelsForType(weaponType);
    refreshVisibilityOfAdditionalWeaponModels();
    RefreshWeaponAnimatorProperties();
}

void FirstPersonMover::refreshVisibilityOfAdditionalWeaponModels()
{
    const HeldWeapon* weapon = _currentWeaponModel;
    if (!weapon || weapon->ShowAdditionalType == WeaponType::None || !HasWeapon(weapon->ShowAdditionalType))
        return;
    const std::vector<HeldWeapon*> shown = _characterModel->ShowAllWeaponModelsForType(weapon->ShowAdditionalType);
    if (!shown.empty())
        _secondaryWeaponModel = *shown[0];
}

void FirstPersonMover::RefreshWeaponAnimatorProperties()
{
    if (!IsAlive() || !_characterModel)
        return;
    CharacterModel& model = *_characterModel;
    const WeaponType weapon = _currentWeapon;
    const bool isDual = weapon == WeaponType::DualSword || weapon == WeaponType::DualHammer;
    if (const WeaponManager* weapons = WeaponManager::Instance())
        model.SetUpperAnimator(isDual                         ? weapons->GetDualSwordHammerUpperBodyAnimator(false)
                               : weapon == WeaponType::Spear  ? weapons->GetSpearUpperBodyAnimator()
                               : weapon == WeaponType::Hammer ? weapons->GetHammerUpperBodyAnimator()
                                                              : weapons->GetDefaultUpperBodyAnimator());
    refreshCameraWeaponBools();
    model.SetUpperBool("HasBow", weapon == WeaponType::Bow);
    model.SetUpperBool("HasHammer", weapon == WeaponType::Hammer);
    model.SetUpperBool("HasSword", weapon == WeaponType::Sword);
    model.SetUpperBool("HasSpear", weapon == WeaponType::Spear);
    model.SetUpperBool("HasShield", weapon == WeaponType::Spear && HasWeapon(WeaponType::Shield));
    model.SetUpperBool("HasDualWielding", isDual);
    refreshAnimatorAttackSpeed();
}

void FirstPersonMover::HideBodyArmorAndWeapons()
{
    _characterModel->SetAllWeaponModelsInactive();
    _characterModel->HideAllBodyPartsandArmor();
}

// --- Abilities ---

bool FirstPersonMover::HasAbility(UpgradeType upgradeType) const
{
    return std::ranges::any_of(_abilities, [&](const Ref<Ability>& ability)
                               { return ability && ability->GetUpgradeType() == upgradeType; });
}

bool FirstPersonMover::CurrentAbilityIs(UpgradeType upgradeType) const
{
    return _currentAbility && _currentAbility->GetUpgradeType() == upgradeType;
}

bool FirstPersonMover::IsUsingAbility(UpgradeType upgradeType) const
{
    return CurrentAbilityIs(upgradeType) && _currentAbility->IsUsingAbility();
}

bool FirstPersonMover::IsUsingAnyAbility() const { return _currentAbility && _currentAbility->IsUsingAbility(); }

bool FirstPersonMover::IsUsingSpecialAttackAbility() const
{
    return IsUsingAbility(UpgradeType::FlameBreath) || IsUsingAbility(UpgradeType::EnergyLaser);
}

void FirstPersonMover::refreshAbilities()
{
    if (!_upgradeCollection)
        return;
    for (const AbilityUpgrade* definition : _upgradeCollection->GetAllAbilityUpgrades())
    {
        if (HasAbility(definition->UpgradeType) || !definition->AbilityTemplate)
            continue;
        Ability& ability = App::Current().World.Instantiate(*definition->AbilityTemplate, Placement(Self()));
        ability.Initialize(*definition, *this);
        _abilities.emplace_back(ability);
    }
    if (_abilities.empty() || _currentAbility)
        return;
    if (IsOwner() && !IsDetached())
        _state->CurrentAbilityIndex = 0;
    onCurrentAbilityIndexChanged();
}

void FirstPersonMover::useAbilities(const Step& step)
{
    if (step.IsFirstExecution && !IsUsingAnyAbility())
    {
        if (step.Input.NextAbilityDown && _abilities.size() > 1)
            selectNextAbility();
        if (step.Input.UseAbilityDown && _currentAbility)
            _currentAbility->TryActivateAbility(step.ServerFrame);
    }
    if (IsUsingAnyAbility())
        _currentAbility->ExecuteCommand(step.Command);
}

void FirstPersonMover::selectNextAbility()
{
    const auto current = std::ranges::find(_abilities, _currentAbility);
    const auto next = static_cast<size_t>(current - _abilities.begin() + 1) % _abilities.size();
    if (IsOwner() && !IsDetached())
        _state->CurrentAbilityIndex = static_cast<int>(next);
    _currentAbility = _abilities[next];
}

void FirstPersonMover::onCurrentAbilityIndexChanged()
{
    if (IsDetached() || _abilities.empty())
        return;
    const auto index = static_cast<size_t>(_state->CurrentAbilityIndex.Get());
    _currentAbility = index < _abilities.size() ? _abilities[index] : nullptr;
}

void FirstPersonMover::stopUsingCurrentAbility()
{
    if (_currentAbility)
        _currentAbility->SetIsUsingAbility(false, Time().ServerFrame);
}

void FirstPersonMover::onUsingCurrentAbilityChanged()
{
    if (!IsDetached() && _currentAbility && !IsOwner() &&
        (!_hasLocalControl || _currentAbility->RequireServerToActivate))
        Start(followAbilityAtEndOfFrame());
}

Routine FirstPersonMover::followAbilityAtEndOfFrame()
{
    co_await EndOfFrame();
    if (IsDetached())
        co_return;
    const int frame = Time().ServerFrame;
    for (const Ref<Ability>& ability : std::vector(_abilities))
        if (ability && ability != _currentAbility)
            ability->SetIsUsingAbility(false, frame);
    if (_currentAbility)
        _currentAbility->SetIsUsingAbility(_state->IsUsingCurrentAbility, frame);
}

void FirstPersonMover::refreshBeingSummonedByLink()
{
    if (IsDetached() || !_state->BeingSummonedBy.Get())
        return;
    auto* summoner = dynamic_cast<FirstPersonMover*>(
        Neighbour<CharacterRegistry>().GetCharacterWithNetworkID(_state->BeingSummonedBy));
    if (summoner && summoner->IsAttachedAndAlive())
        summoner->SetCharacterBeingSummoned(*this);
}

void FirstPersonMover::SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter)
{
    for (const Ref<Ability>& ability : _abilities)
        if (ability)
            ability->SetCharacterBeingSummoned(summonedCharacter);
}

// --- Energy ---

EnergySource* FirstPersonMover::GetEnergySource() const
{
    return _characterWeAreRiding && _characterWeAreRiding->_energySource ? _characterWeAreRiding->_energySource
                                                                         : _energySource;
}

void FirstPersonMover::MaxOutCurrentEnergy()
{
    if (_energySource)
        _energySource->SetCurrentEnergy(_energySource->GetMaxEnergy());
}

// --- Others ---

void FirstPersonMover::onPlayFabIDChanged()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (events && !IsDetached())
        events->Dispatch<Character*>(GlobalEvents::CharacterGotPlayFabID, this);
}

void FirstPersonMover::refreshPlayerGarbagePusher()
{
    const bool pushes = Neighbour<UserSettings>().GetPlayerPushesGarbage();
    if (_garbagePusher && !pushes)
        _garbagePusher->Destroy();
    else if (const Object* pusher = Neighbour<RobotProbes>().GetGarbagePusherTemplate();
             pusher && pushes && !_garbagePusher)
    {
        _garbagePusher = App::Current().World.Instantiate(*pusher, Placement(Self()));
        if (OwnedVolume* volume = _garbagePusher->Find<OwnedVolume>())
            volume->Initialize(*this);
    }
}

void FirstPersonMover::onPlayerPushesGarbageSettingUpdated()
{
    if (IsMainPlayer())
        refreshPlayerGarbagePusher();
}

} // namespace tarnwick
