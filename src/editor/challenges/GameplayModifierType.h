#pragma once

namespace tarnwick
{

/// Changes to the rules of the game in a challenge. The numbers are stored in files.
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
