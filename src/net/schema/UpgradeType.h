#pragma once

namespace tarnwick
{

/// The kinds of upgrade. The values are stored in saves and sent over the network.
enum class UpgradeType : int
{
    None,
    BlockSwords,
    BlockArrows,
    EnergyCapacity,
    EnergyRecharge,
    KickUnlock,
    KickPower,
    UnbalanceOpponentSword,
    GoodForm,
    BowUnlock,
    ArrowWidth,
    Jetpack,
    GetUp,
    Clone,
    SeekingArrows,
    AimTime,
    Hammer,
    SwordUnlock,
    FireSword,
    FireArrow,
    FlameBreath,
    FireHammer,
    Armor,
    Repair,
    EnergyLaser,
    Dash,
    Size,
    RaptorMount,
    RaptorTamer,
    EmpHammer,
    KillsAbsorbsUpgrades,
    FireGrenade,
    SpearUnlock,
    UnbalanceOpponentSpear,
    FireSpear,
    EMPSpear,
    ShieldBash,
    ShieldSize,
    SummonAlly,
    CoopClone,
    DualWieldingSwordHammer,
    FireResistance,
    GiveArmor,
    ShootDownArrows,
    SmashJump,
    HammerSpikeWave
};

} // namespace tarnwick
