#include "ai/EnemyFactory.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPoint.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbagePusher.h"
#include "upgrades/ArmorManager.h"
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
    const std::string playFabID = GetPlayFabID();
    bool needsConstruction = false;
    if (!_characterModel)
    {
        const CharacterModel* chosen =
            playFabID.empty() ? nullptr
                              : MultiplayerCharacterCustomizationManager::Instance()->GetCharacterModel(playFabID);
        if (!chosen && !CharacterModelTemplate)
            return;
        CreateCharacterModel(chosen ? *chosen : *CharacterModelTemplate);
        if (GameModeManager::UsesMultiplayerSpawnPoints() && IsPlayer())
        {
            _characterModel->DestroyConstructionProps();
            needsConstruction = !_state->HasConstructionFinished;
        }
    }
    _its->Arsenal.OnModelReady();
    if (IsMainPlayer())
        DamageSerializationManager::Instance()->ApplyDamageTo(*this);
    if (!playFabID.empty())
        if (const MultiplayerPlayerInfoState* info =
                MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(playFabID))
            _characterModel->OverridePatternColor(
                HumanFactsManager::Instance()->GetFavColorValue(info->State()->FavouriteColor), false);
    if (_upgradeCollection)
        _upgradeCollection->InitializeUpgrades();
    RefreshUpgrades();
    _its->Arsenal.EquipInitialWeapon();
    for (Faculty* faculty : _its->All)
        faculty->ShowState();
    if (needsConstruction)
    {
        HideBodyArmorAndWeapons();
        if (!_state->IsWaitingForConstruction && !_state->HasConstructionFinished)
        {
            if (MultiplayerSpawnPoint* station =
                    MultiplayerMatchManager::Instance()->GetSpawnPointClosestTo(Position()))
                station->PlayConstructionSequenceForPlayer(*this);
            else
                _its->Emotes.WaitForSpawnPoint();
        }
    }
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->AddEventListener(GlobalEvents::UpgradeCompleted, this, &FirstPersonMover::onUpgradeCompleted);
    if (GameModeManager::IsMultiplayer() && !IsAIControlled())
        DisableAI(); // only its player may drive it
}

void FirstPersonMover::CreateCharacterModel(const CharacterModel& characterModelTemplate)
{
    CharacterModel& model = App::Current().World.Instantiate(characterModelTemplate, Placement(Self()));
    _characterModel = model;
    OnNewBodyPartCreated();
    model.Self().SetLocalPose({}, {});
    model.Self().SetLocalScale(Vector3::One());
    model.SetOwner(*this);
    model.CreateKickProbes(ScaleKickProbesWithCharacter ? Self().LocalScale().X : 1);
    model.SetObjectPusherActive(IsPlayerTeam);
    _its->Posture.OnModelCreated();
    _its->Riding.OnModelCreated();
    if (!IsPlayerTeam)
        model.DestroyConstructionProps();
    CharacterAnimationManager* animations = CharacterAnimationManager::Instance();
    if (animations && model.UpperAnimator)
        animations->CacheAnimationDurations(model.GetUpperAnimationController());
    _its->LimbLoss.OnModelCreated();
}

void FirstPersonMover::HideBodyArmorAndWeapons()
{
    _characterModel->SetAllWeaponModelsInactive();
    _characterModel->HideAllBodyPartsandArmor();
}

void FirstPersonMover::OnAttemptedToAddArmorPieces()
{
    if (_characterModel)
        _characterModel->OnAttemptedToAddArmorPieces();
}

Vector3 FirstPersonMover::GetCenterOfChestPosition() const
{
    return _characterModel ? _characterModel->GetCenterOfChestPosition() : Position();
}

Object* FirstPersonMover::GetHeadTransform() const
{
    const MechBodyPart* head = _its->LimbLoss.FindHead();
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

void FirstPersonMover::onUpgradeCompleted(UpgradeDescription*)
{
    RefreshUpgrades();
    _its->Arsenal.TakeNewWeapon();
}

void FirstPersonMover::RefreshUpgrades()
{
    if (!IsAlive() || !_characterModel)
        return;
    if (_energySource && _upgradeCollection)
    {
        _energySource->SetMaxEnergy(_upgradeCollection->GetUpgradedInt(UpgradeType::EnergyCapacity, 1));
        _energySource->SetFillRateMultiplier(_upgradeCollection->GetUpgradedFloat(UpgradeType::EnergyRecharge, 1));
    }
    _its->Arsenal.RefreshWeapons();
    refreshArmor();
    _its->Abilities.Refresh();
    if (const auto* resistance = GetUpgrade<FireResistanceUpgrade>(UpgradeType::FireResistance))
        for (MechBodyPart* part : GetAllBodyParts())
            part->SetFireSpreadMultiplier(resistance->SpreadMultiplier);
    RefreshSizeUpgrades();
    _its->Arsenal.RefreshAdditionalModels();
    RefreshWeaponAnimatorProperties();
    DispatchEvent(GlobalEvents::UpgradesRefreshed, this);
}

void FirstPersonMover::refreshArmor()
{
    const bool isMultiplayer = GameModeManager::IsMultiplayer();
    // A run remembers which pieces its player has left. Nobody else must get broken armour back.
    const bool getsItOnce = isMultiplayer || !IsMainPlayer();
    if ((getsItOnce && _hasAppliedArmorOnSpawnOrRefresh) || IsClone() ||
        (!GameModeManager::ShouldApplyArmorOnSpawnAndUpgradeRefresh() && !IsAIControlled()))
        return;
    if (getsItOnce &&
        (IsPlayerTeam || !ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::EnemiesHaveArmor)) &&
        !HasUpgrade(UpgradeType::Armor) && (IsDetached() || !_state->SpawnWithArmor))
        return;
    _hasAppliedArmorOnSpawnOrRefresh = true;
    ArmorManager::Instance()->ApplyArmorTo(*this, isMultiplayer);
}

void FirstPersonMover::RefreshSizeUpgrades()
{
    const auto* size = GetUpgrade<SizeUpgrade>(UpgradeType::Size);
    if (!size)
        return;
    const float mountScale = IsRidingOtherCharacter() ? Self().Parent()->WorldScale().Y : 1; // also scales its rider
    Self().SetLocalScale(Vector3::One() * (size->PlayerScale / mountScale));
    _its->Riding.TakeSeat();
    _moveSpeedOverride = size->MoveSpeedOverride;
}

// --- Energy ---

EnergySource* FirstPersonMover::GetEnergySource() const
{
    const FirstPersonMover* mount = _its->Riding.GetMount();
    return mount && mount->_energySource ? mount->_energySource : _energySource;
}

void FirstPersonMover::MaxOutCurrentEnergy()
{
    if (_energySource)
        _energySource->SetCurrentEnergy(_energySource->GetMaxEnergy());
}

// --- Players ---

void FirstPersonMover::onPlayFabIDChanged()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (events && !IsDetached())
        events->Dispatch(GlobalEvents::CharacterGotPlayFabID, this);
}

void FirstPersonMover::refreshPlayerGarbagePusher()
{
    const bool pushes = SettingsManager::Instance()->GetPlayerPushesGarbage();
    if (_garbagePusher && !pushes)
        _garbagePusher->Destroy();
    else if (const Object* pusher = EnemyFactory::Instance()->GarbagePusher; pusher && pushes && !_garbagePusher)
    {
        _garbagePusher = App::Current().World.Instantiate(*pusher, Placement(Self()));
        _garbagePusher->Find<GarbagePusher>()->Owner = this;
    }
}

void FirstPersonMover::onPlayerPushesGarbageSettingUpdated()
{
    if (IsMainPlayer())
        refreshPlayerGarbagePusher();
}

} // namespace tarnwick
