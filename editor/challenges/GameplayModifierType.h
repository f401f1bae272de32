#pragma once

namespace tarnwick
{

/// What a challenge does differently. Stored by number.
enum class GameplayModifierType : int
{
    None,
    UpgradesAreRandom,
    EnemiesHaveArmor,
    SwordIsGreatsword,
    TransferConsciousnessToKiller,
    ExcludeLevelsWithDeflectors,
    OneWeaponPerPlayer,
    TimeAttack
};

} // namespace tarnwick
