#pragma once

namespace tarnwick
{

/// What caused the damage. Sent by number, so the numbers must never change.
enum class DamageSourceType
{
    None = 0,
    Sword = 1,
    Hammer = 2,
    Arrow = 3,
    Lava = 4,
    FireTrap = 5,
    EnvironmentFire = 6,
    FlameBreath = 7,
    SawBlade = 8,
    EnergyBeam = 9,
    SpikeTrap = 10,
    Laser = 11,
    DeflectedArrow = 12,
    Spear = 13,
    ScriptedKill = 14,
    RepairFire = 15,
    VozadizaraBullet = 16,
    VozadizaraGrenade = 17,
    AutoLaser = 18,
    SpawnCampDeflectedArrow = 19,
    SpawnCampDeflectedFlameBreath = 20,
    BattleCruiserMissile = 21,
    BattleCruiserRam = 22,
    BattleCruiserLaser = 23
};

} // namespace tarnwick
