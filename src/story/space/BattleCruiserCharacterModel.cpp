#include "story/space/BattleCruiserCharacterModel.h"
#include "core/localization/LocalizationManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/weapons/BattleCruiserLaser.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/EnergyUI.h"

namespace tarnwick
{

void BattleCruiserCharacterModel::Describe(TypeOf<BattleCruiserCharacterModel>& type)
{
    type.Field("Weapons", &BattleCruiserCharacterModel::Weapons);
    type.Field("Shield", &BattleCruiserCharacterModel::Shield);
    type.Field("BackupShield", &BattleCruiserCharacterModel::BackupShield);
    type.Field("EngineTopTransform", &BattleCruiserCharacterModel::EngineTopTransform);
    type.Field("EngineBottomTransform", &BattleCruiserCharacterModel::EngineBottomTransform);
    type.Field("RepairRobotSpawnPosition", &BattleCruiserCharacterModel::RepairRobotSpawnPosition);
    type.Field("DashVFX", &BattleCruiserCharacterModel::DashVFX);
    type.Field("DisableOnDeath", &BattleCruiserCharacterModel::DisableOnDeath);
}

void BattleCruiserCharacterModel::Initialize(BattleCruiserController& owner)
{
    for (BattleCruiserShields* shield : {Shield.Get(), BackupShield.Get()})
        if (shield)
            shield->Initialize(owner);
    SetDashVFXVisible(false);
    for (BattleCruiserMountedWeapon* weapon : Weapons)
        weapon->Initialize(owner);
}

BattleCruiserShields* BattleCruiserCharacterModel::GetShields() const
{
    for (BattleCruiserShields* shield : {Shield.Get(), BackupShield.Get()})
        if (shield && shield->HasShieldPower())
            return shield;
    return nullptr;
}

// --- Weapons ---

std::vector<BattleCruiserMountedWeapon*> BattleCruiserCharacterModel::weaponsInFiringOrder(bool isPrimaryAttack) const
{
    std::vector<BattleCruiserMountedWeapon*> weapons;
    for (BattleCruiserMountedWeapon* weapon : Weapons)
        if (weapon && weapon->MatchesAttackKey(isPrimaryAttack))
            weapons.push_back(weapon);
    std::ranges::stable_sort(weapons, [](const BattleCruiserMountedWeapon* a, const BattleCruiserMountedWeapon* b)
                             { return BattleCruiserMountedWeapon::CompareByFireTimeAscending(*a, *b) < 0; });
    return weapons;
}

float BattleCruiserCharacterModel::GetEnergyCostToActivateInactiveWeapons(bool isPrimaryAttack) const
{
    float cost = 0;
    for (const BattleCruiserMountedWeapon* weapon : weaponsInFiringOrder(isPrimaryAttack))
    {
        if (weapon->IsDamagedOrDisabled())
            continue;
        cost += weapon->MinEnergyToActivate;
        if (weapon->FireIndividually)
            break;
    }
    return cost;
}

void BattleCruiserCharacterModel::FireAllWeapons(bool isPrimaryAttack, bool isKeyHeld)
{
    _weaponsAlreadyFired.clear();
    for (BattleCruiserMountedWeapon* weapon : weaponsInFiringOrder(isPrimaryAttack))
    {
        if (!weapon->CanFireWeapon() || (isKeyHeld && !weapon->FireOnKeyHeld))
            continue;
        if (SpaceCombatManager::Instance()->IsLaserDisabledForTutorial() && weapon->As<BattleCruiserLaser>())
            return refuseLaser();
        weapon->FireWeapon(_weaponsAlreadyFired);
        _weaponsAlreadyFired.push_back(weapon->BattleCruiserWeaponType);
        if (weapon->FireIndividually)
            return;
    }
}

void BattleCruiserCharacterModel::refuseLaser()
{
    if (GameUIRoot* panels = GameUIRoot::Instance())
        panels->EnergyUI->SetErrorLabelVisible(
            LocalizationManager::Instance()->GetTranslatedString("Laser temporarily disabled!"));
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    if (!speech.IsAnyoneSpeaking())
        speech.PlaySequence("Chapter5_LaserDisabled", true, 0);
}

bool BattleCruiserCharacterModel::IsFiringAnyWeapon(bool isPrimaryAttack) const
{
    return std::ranges::any_of(
        Weapons, [=](const Ref<BattleCruiserMountedWeapon>& weapon)
        { return weapon && weapon->MatchesAttackKey(isPrimaryAttack) && weapon->IsFiringWeapon(); });
}

bool BattleCruiserCharacterModel::IsAnyWeaponReadyToFire(bool isPrimaryAttack) const
{
    return std::ranges::any_of(
        Weapons, [=](const Ref<BattleCruiserMountedWeapon>& weapon)
        { return weapon && weapon->MatchesAttackKey(isPrimaryAttack) && weapon->CanFireWeapon(); });
}

void BattleCruiserCharacterModel::SetWeaponsAttackKeyHeld(bool attackKeyHeld, bool secondaryAttackKeyHeld)
{
    for (BattleCruiserMountedWeapon* weapon : Weapons)
        if (weapon)
        {
            weapon->SetAttackKeyHeld(attackKeyHeld);
            weapon->SetSecondaryAttackKeyHeld(secondaryAttackKeyHeld);
        }
}

void BattleCruiserCharacterModel::SetDashVFXVisible(bool value)
{
    if (DashVFX)
        DashVFX->SetActive(value);
}

void BattleCruiserCharacterModel::OnOwnerDied()
{
    for (BattleCruiserMountedWeapon* weapon : Weapons)
        if (weapon)
            weapon->SetDamaged();
    for (Object* thing : DisableOnDeath)
        if (thing)
            thing->SetActive(false);
}

} // namespace tarnwick
