#pragma once

namespace tarnwick
{

/// The kinds of weapons that a ship can carry. The numbers stand in files.
enum class BattleCruiserWeaponType
{
    None = 0,
    Laser = 1,
    GatlingGun = 2,
    MissileLauncher = 3,
    AntiMissileTurret = 4
};

} // namespace tarnwick
