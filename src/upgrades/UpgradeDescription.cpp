#include "upgrades/UpgradeDescription.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/FireManager.h"
#include "engine/session/Session.h"
#include "engine/ui/Sprite.h"
#include "flow/CloneManager.h"
#include "flow/GameModeManager.h"
#include "modes/ArenaCoopManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void UpgradeDescription::Describe(TypeOf<UpgradeDescription>& type)
{
    type.Field("UpgradeType", &UpgradeDescription::UpgradeType);
    type.Field("Level", &UpgradeDescription::Level).AtLeast(1);
    type.Field("Requirement", &UpgradeDescription::Requirement);
    type.Field("Requirement2", &UpgradeDescription::Requirement2);
    type.Field("RequiredChallengeID", &UpgradeDescription::RequiredChallengeID);
    type.Field("RequiredMetagameProgress", &UpgradeDescription::RequiredMetagameProgress);
    type.Field("ProgressLockedMessage", &UpgradeDescription::ProgressLockedMessage);
    type.Field("Icon", &UpgradeDescription::Icon);
    type.Field("UpgradeName", &UpgradeDescription::UpgradeName);
    type.Field("Description", &UpgradeDescription::Description);
    type.Field("ActionName", &UpgradeDescription::ActionName);
    type.Field("IsUpgradeVisible", &UpgradeDescription::IsUpgradeVisible);
    type.Field("HideInStoryMode", &UpgradeDescription::HideInStoryMode);
    type.Field("IsAvailableInDuels", &UpgradeDescription::IsAvailableInDuels);
    type.Field("IsAvailableInBattleRoyale", &UpgradeDescription::IsAvailableInBattleRoyale);
    type.Field("IsAvailableInCoop", &UpgradeDescription::IsAvailableInCoop);
    type.Field("CanBeTransferredInMultiplayer", &UpgradeDescription::CanBeTransferredInMultiplayer);
    type.Field("SortOrder", &UpgradeDescription::SortOrder);
    type.Field("AngleOffset", &UpgradeDescription::AngleOffset);
    type.Field("RadiusOffset", &UpgradeDescription::RadiusOffset);
    type.Field("ApplyRadiusOffsetIfVisible", &UpgradeDescription::ApplyRadiusOffsetIfVisible);
    type.Field("IsRepeatable", &UpgradeDescription::IsRepeatable);
    type.Field("MaxRepetitions", &UpgradeDescription::MaxRepetitions);
    type.Field("MaxRepetitionsTwitch", &UpgradeDescription::MaxRepetitionsTwitch);
    type.Field("IsConsumable", &UpgradeDescription::IsConsumable);
    type.Field("ConsumableSelectableForChallenge", &UpgradeDescription::ConsumableSelectableForChallenge);
    type.Field("SkillPointCostDefault", &UpgradeDescription::SkillPointCostDefault).AtLeast(0);
    type.Field("SkillPointCostMultiplayer", &UpgradeDescription::SkillPointCostMultiplayer).AtLeast(0);
    type.Field("SkillPointCostBattleRoyale", &UpgradeDescription::SkillPointCostBattleRoyale);
    type.Field("MarkIconCompletedUntilnextUIRefresh", &UpgradeDescription::MarkIconCompletedUntilnextUIRefresh);
}

bool UpgradeDescription::IsUpgradeCurrentlyVisible() const
{
    if (!GameModeManager::ShowsStoryBlockedUpgrades() &&
        (HideInStoryMode || UpgradeManager::Instance()->IsUpgradeLockedByCurrentMetagameProgress(*this)))
        return false;
    const bool isOffered = GameModeManager::IsMultiplayerDuel() ? IsAvailableInDuels
                           : GameModeManager::IsBattleRoyale()  ? IsAvailableInBattleRoyale
                           : GameModeManager::IsCoop()          ? IsAvailableInCoop
                                                                : IsUpgradeVisible;
    return isOffered && IsCompatibleWithCharacter(CharacterTracker::Instance()->GetPlayerRobot());
}

int UpgradeDescription::GetSkillPointCost() const
{
    if (GameModeManager::UsesBattleRoyaleUpgradeCosts() && SkillPointCostBattleRoyale > 0)
        return SkillPointCostBattleRoyale;
    return GameModeManager::UsesMultiplayerUpgradeCosts() ? SkillPointCostMultiplayer : SkillPointCostDefault;
}

int UpgradeDescription::GetMaxRepetitions() const
{
    return GameModeManager::IsTwitchMode() && MaxRepetitionsTwitch > 0 ? MaxRepetitionsTwitch : MaxRepetitions;
}

int UpgradeDescription::CompareSortOrder(const UpgradeDescription& a, const UpgradeDescription& b)
{
    return a.SortOrder > b.SortOrder ? -1 : a.SortOrder < b.SortOrder ? 1 : 0;
}

// --- Values that robots read ---

void SingleValueUpgrade::Describe(TypeOf<SingleValueUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("Value", &SingleValueUpgrade::Value).AtLeast(1);
}

void SingleValueFloatUpgrade::Describe(TypeOf<SingleValueFloatUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("Value", &SingleValueFloatUpgrade::Value).AtLeast(0.01);
}

void SizeUpgrade::Describe(TypeOf<SizeUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("PlayerScale", &SizeUpgrade::PlayerScale).AtLeast(0.01);
    type.Field("MoveSpeedOverride", &SizeUpgrade::MoveSpeedOverride);
    type.Field("JumpMultiplier", &SizeUpgrade::JumpMultiplier);
}

void FireResistanceUpgrade::Describe(TypeOf<FireResistanceUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("SpreadMultiplier", &FireResistanceUpgrade::SpreadMultiplier).AtLeast(0);
    type.Field("FlameBreathVoxelSpread", &FireResistanceUpgrade::FlameBreathVoxelSpread);
}

void DashUpgrade::Describe(TypeOf<DashUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("DashDistance", &DashUpgrade::DashDistance).AtLeast(0.01);
    type.Field("DashSpeed", &DashUpgrade::DashSpeed).AtLeast(0.01);
    type.Field("EnergyCost", &DashUpgrade::EnergyCost).AtLeast(0);
    type.Field("CooldownTime", &DashUpgrade::CooldownTime).AtLeast(0);
}

void JumpDashUpgrade::Describe(TypeOf<JumpDashUpgrade>& type)
{
    type.Base<DashUpgrade>();
    type.Field("VerticalVelocity", &JumpDashUpgrade::VerticalVelocity);
}

void JetpackUpgrade::Describe(TypeOf<JetpackUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("EnergyDrainPerSecond", &JetpackUpgrade::EnergyDrainPerSecond).AtLeast(0.01);
    type.Field("TravelVelocity", &JetpackUpgrade::TravelVelocity);
    type.Field("TravelVelocityMultiplayer", &JetpackUpgrade::TravelVelocityMultiplayer);
    type.Field("MinEnergyToActivate", &JetpackUpgrade::MinEnergyToActivate);
    type.Field("EnergyToDrain", &JetpackUpgrade::EnergyToDrain);
    type.Field("AccelerationTime", &JetpackUpgrade::AccelerationTime);
    type.Field("DistortTimeScale", &JetpackUpgrade::DistortTimeScale);
    type.Field("NewTimeScale", &JetpackUpgrade::NewTimeScale);
}

void PowerKickUpgrade::Describe(TypeOf<PowerKickUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("StayDownTimeMultiplier", &PowerKickUpgrade::StayDownTimeMultiplier);
    type.Field("PowerMultiplier", &PowerKickUpgrade::PowerMultiplier);
    type.Field("AutoAimForOtherEnemy", &PowerKickUpgrade::AutoAimForOtherEnemy);
    type.Field("AutoAimMaxDistance", &PowerKickUpgrade::AutoAimMaxDistance);
    type.Field("MaxAutoAimAngleY", &PowerKickUpgrade::MaxAutoAimAngleY);
}

void FireUpgrade::Describe(TypeOf<FireUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("FireType", &FireUpgrade::FireType);
}

const FireSpreadDefinition* FireUpgrade::GetFireSpreadDefinition() const
{
    const FireManager* fires = FireManager::Instance();
    return fires ? fires->GetFireSpreadDefinition(FireType) : nullptr;
}

void EMPUpgrade::Describe(TypeOf<EMPUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("StunDuration", &EMPUpgrade::StunDuration);
}

void BlockSwordsUpgrade::Describe(TypeOf<BlockSwordsUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("BlockAreaScale", &BlockSwordsUpgrade::BlockAreaScale).AtLeast(0.01);
}

void BlockProjectilesUpgrade::Describe(TypeOf<BlockProjectilesUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("CoveredAngleFromCenter", &BlockProjectilesUpgrade::CoveredAngleFromCenter);
    type.Field("DeflectAtNearestTarget", &BlockProjectilesUpgrade::DeflectAtNearestTarget);
}

void UnbalanceOpponentUpgrade::Describe(TypeOf<UnbalanceOpponentUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("BlockReaction", &UnbalanceOpponentUpgrade::BlockReaction);
    type.Field("StrikeReaction", &UnbalanceOpponentUpgrade::StrikeReaction);
    type.Field("RecoveryMultiplier", &UnbalanceOpponentUpgrade::RecoveryMultiplier).AtLeast(0.01);
    type.Field("WaitBeforeRestore", &UnbalanceOpponentUpgrade::WaitBeforeRestore);
    type.Field("ContinueStrike", &UnbalanceOpponentUpgrade::ContinueStrike);
}

void ShieldSizeUpgrade::Describe(TypeOf<ShieldSizeUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("ShieldScale", &ShieldSizeUpgrade::ShieldScale);
}

void AimTimeUpgrade::Describe(TypeOf<AimTimeUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("NewTimeScale", &AimTimeUpgrade::NewTimeScale).AtLeast(0.01);
    type.Field("EnergyDrainPerSecond", &AimTimeUpgrade::EnergyDrainPerSecond);
}

void GrenadeUpgrade::Describe(TypeOf<GrenadeUpgrade>& type)
{
    type.Base<UpgradeDescription>();
    type.Field("EnergyCost", &GrenadeUpgrade::EnergyCost);
}

// --- Upgrades that act when they are bought ---

void CloneUpgrade::OnUpgradeCredited() { CloneManager::Instance()->CreateClone(true); }

bool CloneUpgrade::IsUpgradeCurrentlyVisible() const
{
    const UpgradeUI* screen = UpgradeUI::OfScene();
    return !(screen && screen->IsInCutSceneMode()) && UpgradeDescription::IsUpgradeCurrentlyVisible();
}

void CoopCloneUpgrade::OnUpgradeCreditedToServerInMultiplayer(const std::string&)
{
    if (ArenaCoopManager* coop = ArenaCoopManager::Instance())
        coop->CreateSharedClone();
}

bool RepairUpgrade::IsCompatibleWithCharacter(FirstPersonMover* character) const
{
    return GameModeManager::IsInLevelEditor() || (character && character->HasLimbDamage());
}

void ArmorUpgrade::OnUpgradeCredited() { ArmorManager::Instance()->AddArmorToPlayerData(); }

void ArmorUpgrade::OnUpgradeCreditedToServerInMultiplayer(const std::string& playFabID)
{
    ArmorManager::Instance()->SendArmorAppliedInMultiplayerEvent(playFabID);
}

bool ArmorUpgrade::IsCompatibleWithCharacter(FirstPersonMover* character) const
{
    const ArmorManager* armourer = ArmorManager::Instance();
    return armourer && !armourer->HasFullArmor(character);
}

void RaptorMountUpgrade::OnUpgradeCreditedToServerInMultiplayer(const std::string& playFabID)
{
    auto* rider =
        dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playFabID));
    if (!rider || !rider->IsAttachedAndAlive())
        return;
    FirstPersonMover& raptor =
        *TheSession()
             .Instantiate(EntityTemplateTable::Mech_FlameRaptor, Placement(rider->Position(), rider->Rotation()))
             .Find<FirstPersonMover>();
    raptor.GetState()->IsAIControlled = true;
    raptor.GetState()->HasConstructionFinished = true;
    raptor.GetState()->IsWaitingForConstruction = false;
    raptor.CreateCharacterModel(*raptor.CharacterModelTemplate);
    if (GameModeManager::IsMultiplayer())
        ArmorManager::Instance()->SendArmorAppliedInMultiplayerEventOnceWeHaveNetworkID(raptor);
    rider->StartRiding(*raptor.Find<RidableCharacter>());
}

bool RaptorMountUpgrade::IsCompatibleWithCharacter(FirstPersonMover* character) const
{
    return !character || !character->IsRidingOtherCharacter();
}

} // namespace tarnwick
