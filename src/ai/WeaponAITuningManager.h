#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class AISwordsmanController;

/// The fields have the same meaning as those in AISwordsmanTuning.
struct WeaponAITuning
{
    MinMaxRange WaitBetweenAttacks;

    static void Describe(TypeOf<WeaponAITuning>& type);
};

struct MeleeWeaponAITuning : WeaponAITuning
{
    float MaxRangeToAttack = 0, RunForwardUntilRange = 0, MaxRangeToAttackRiding = 0;
    float KeepDistanceFromAllies = 0, ClosestAllyRefreshInterval = 0, ClosestAllyMoveAwayDuration = 0;
    float TimeToCommitToAttacks = 0;

    static void Describe(TypeOf<MeleeWeaponAITuning>& type);
};

struct HammerLevelAITuning
{
    int HammerLevel = 0;
    tarnwick::MeleeWeaponAITuning MeleeWeaponAITuning;

    static void Describe(TypeOf<HammerLevelAITuning>& type);
};

/// The AI's tuning for each weapon, for robots that have a player's upgrades and can therefore hold any weapon. All
/// other robots keep the tuning of their templates.
class WeaponAITuningManager : public Singleton<WeaponAITuningManager>
{
public:
    MeleeWeaponAITuning SwordAITuning;
    WeaponAITuning BowAITuning;
    /// At most one per hammer level.
    std::vector<HammerLevelAITuning> HammerLevelAITunings;

    static void Describe(TypeOf<WeaponAITuningManager>& type);

    /// Changes nothing for a spear or empty hands. Throws for weapons that such a robot cannot hold.
    void UpdateConfigForCurrentWeapon(AISwordsmanController& controller) const;
    static void ApplyWeaponTuning(AISwordsmanController& aiController, const WeaponAITuning& weaponAITuning);
    static void ApplyWeaponTuning(AISwordsmanController& aiController, const MeleeWeaponAITuning& weaponAITuning);
};

} // namespace tarnwick
