#pragma once

namespace tarnwick
{

/// How hard a level of the endless mode is. Stored by number.
enum class DifficultyTier : int
{
    None,
    Bronze,
    Silver,
    Gold,
    Diamond,
    Titanium,
    Uranium,
    Insanium,
    DebugTest
};

} // namespace tarnwick
