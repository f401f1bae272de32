#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class AISwordsmanController;

/// The fields mean what those of AISwordsmanTuning do.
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

/// How an AI fights with each weapon in a robot that has a player's upgrades, and so may hold any. All others keep the
/// tuning of their templates.
class WeaponAITuningManager : public Singleton<WeaponAITuningManager>
{
public:
    MeleeWeaponAITuning SwordAITuning;
    WeaponAITuning BowAITuning;
    /// At most one a level.
    std::vector<HammerLevelAITuning> HammerLevelAITunings;

    static void Describe(TypeOf<WeaponAITuningManager>& type);

    /// A spear or empty hands change nothing. Throws for weapons that no such robot can hold.
    void UpdateConfigForCurrentWeapon(AISwordsmanController& controller) const;
    static void ApplyWeaponTuning(AISwordsmanController& aiController, const WeaponAITuning& weaponAITuning);
    static void ApplyWeaponTuning(AISwordsmanController& aiController, const MeleeWeaponAITuning& weaponAITuning);
};

} // namespace tarnwick
