#pragma once

namespace tarnwick
{

/// The weapons a robot can hold. Stored and sent by number.
enum class WeaponType : int
{
    None,
    Sword,
    Bow,
    Hammer,
    Grenade,
    Spear,
    Shield,
    DualSword,
    DualHammer
};

} // namespace tarnwick
