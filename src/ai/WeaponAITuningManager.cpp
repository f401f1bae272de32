#include "ai/WeaponAITuningManager.h"
#include "ai/AISwordsmanController.h"
#include "combat/weapons/WeaponKind.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

void WeaponAITuning::Describe(TypeOf<WeaponAITuning>& type)
{
    type.Field("WaitBetweenAttacks", &WeaponAITuning::WaitBetweenAttacks);
}

void MeleeWeaponAITuning::Describe(TypeOf<MeleeWeaponAITuning>& type)
{
    type.Base<WeaponAITuning>();
    type.Field("MaxRangeToAttack", &MeleeWeaponAITuning::MaxRangeToAttack);
    type.Field("RunForwardUntilRange", &MeleeWeaponAITuning::RunForwardUntilRange);
    type.Field("MaxRangeToAttackRiding", &MeleeWeaponAITuning::MaxRangeToAttackRiding);
    type.Field("KeepDistanceFromAllies", &MeleeWeaponAITuning::KeepDistanceFromAllies);
    type.Field("ClosestAllyRefreshInterval", &MeleeWeaponAITuning::ClosestAllyRefreshInterval);
    type.Field("ClosestAllyMoveAwayDuration", &MeleeWeaponAITuning::ClosestAllyMoveAwayDuration);
    type.Field("TimeToCommitToAttacks", &MeleeWeaponAITuning::TimeToCommitToAttacks);
}

void HammerLevelAITuning::Describe(TypeOf<HammerLevelAITuning>& type)
{
    type.Field("HammerLevel", &HammerLevelAITuning::HammerLevel);
    type.Field("MeleeWeaponAITuning", &HammerLevelAITuning::MeleeWeaponAITuning);
}

void WeaponAITuningManager::Describe(TypeOf<WeaponAITuningManager>& type)
{
    type.Field("SwordAITuning", &WeaponAITuningManager::SwordAITuning);
    type.Field("BowAITuning", &WeaponAITuningManager::BowAITuning);
    type.Field("HammerLevelAITunings", &WeaponAITuningManager::HammerLevelAITunings);
}

void WeaponAITuningManager::UpdateConfigForCurrentWeapon(AISwordsmanController& controller) const
{
    const PlayerUpgradeCollection* upgrades = controller.Find<PlayerUpgradeCollection>();
    if (!upgrades)
        return;
    const WeaponKind& kind = WeaponKinds::All()[controller.Find<FirstPersonMover>()->GetEquippedWeaponType()];
    if (kind.Use == WeaponUse::Companion)
        throw std::out_of_range("There is no AI tuning for this kind of weapon.");
    switch (kind.AITuning)
    {
    case WeaponTuning::Nothing:
        return;
    case WeaponTuning::Sword:
        return ApplyWeaponTuning(controller, SwordAITuning);
    case WeaponTuning::Bow:
        return ApplyWeaponTuning(controller, BowAITuning);
    case WeaponTuning::Hammer:
        const int level = upgrades->GetUpgradeLevel(UpgradeType::Hammer);
        if (std::ranges::count(HammerLevelAITunings, level, &HammerLevelAITuning::HammerLevel) > 1)
            throw std::logic_error("There are several AI tunings for one level of the hammer.");
        for (const HammerLevelAITuning& entry : HammerLevelAITunings)
            if (entry.HammerLevel == level)
                ApplyWeaponTuning(controller, entry.MeleeWeaponAITuning);
    }
}

void WeaponAITuningManager::ApplyWeaponTuning(AISwordsmanController& aiController, const WeaponAITuning& weaponAITuning)
{
    aiController.WaitBetweenAttacks = weaponAITuning.WaitBetweenAttacks;
}

void WeaponAITuningManager::ApplyWeaponTuning(AISwordsmanController& aiController,
                                              const MeleeWeaponAITuning& weaponAITuning)
{
    ApplyWeaponTuning(aiController, static_cast<const WeaponAITuning&>(weaponAITuning));
    aiController.MaxRangeToAttack = weaponAITuning.MaxRangeToAttack;
    aiController.RunForwardUntilRange = weaponAITuning.RunForwardUntilRange;
    aiController.MaxRangeToAttackRiding = weaponAITuning.MaxRangeToAttackRiding;
    aiController.KeepDistanceFromAllies = weaponAITuning.KeepDistanceFromAllies;
    aiController.ClosestAllyRefreshInterval = weaponAITuning.ClosestAllyRefreshInterval;
    aiController.ClosestAllyMoveAwayDuration = weaponAITuning.ClosestAllyMoveAwayDuration;
    aiController.TimeToCommitToAttacks = weaponAITuning.TimeToCommitToAttacks;
}

} // namespace tarnwick
