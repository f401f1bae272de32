#pragma once

namespace tarnwick
{

/// The kinds of fire. Messages contain only the number; FireManager knows how each kind burns.
enum class FireType
{
    None = 0,
    Lava = 1,
    Weapon1 = 2,
    Weapon2 = 3,
    FlameBreathPlayer = 4,
    FlameBreathEnemy = 5,
    FireGrenade = 7,
    /// Not real fires: a stab of this type darkens the voxels around the hole.
    NoDamageDarkenAroundImpact = 8,
    NoDamageDarkenAroundImpactWeak = 9,
    NonSpreading = 10
};

} // namespace tarnwick
