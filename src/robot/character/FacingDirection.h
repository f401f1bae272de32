#pragma once

namespace tarnwick
{

/// Direction of a kick or a roll, relative to its robot. Sent by number.
enum class FacingDirection : int
{
    Forward,
    Back,
    Left,
    Right,
    ForwardRight,
    ForwardLeft,
    BackRight,
    BackLeft
};

} // namespace tarnwick
