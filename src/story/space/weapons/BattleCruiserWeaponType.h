#pragma once

namespace tarnwick
{

/// The types of weapons that a ship can have. Stored in files as numbers.
enum class BattleCruiserWeaponType
{
    None = 0,
    Laser = 1,
    GatlingGun = 2,
    MissileLauncher = 3,
    AntiMissileTurret = 4
};

} // namespace tarnwick
