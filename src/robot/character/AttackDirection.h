#pragma once

namespace tarnwick
{

/// Direction of a stroke, relative to its robot. Stored and sent by number.
enum class AttackDirection : int
{
    Forward,
    Left,
    Right,
    AirCleave,
    Back
};

} // namespace tarnwick
