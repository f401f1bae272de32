#pragma once

namespace tarnwick
{

/// Where a stroke goes, as its robot sees it. Stored and sent by number.
enum class AttackDirection : int
{
    Forward,
    Left,
    Right,
    AirCleave,
    Back
};

} // namespace tarnwick
