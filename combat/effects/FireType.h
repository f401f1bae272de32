#pragma once

namespace tarnwick
{

/// The kinds of fire. Messages carry the number alone; FireManager knows how each burns.
enum class FireType
{
    None = 0,
    Lava = 1,
    Weapon1 = 2,
    Weapon2 = 3,
    FlameBreathPlayer = 4,
    FlameBreathEnemy = 5,
    FireGrenade = 7,
    /// Not really fires: a stab with one of these darkens the voxels around the hole.
    NoDamageDarkenAroundImpact = 8,
    NoDamageDarkenAroundImpactWeak = 9,
    NonSpreading = 10
};

} // namespace tarnwick
