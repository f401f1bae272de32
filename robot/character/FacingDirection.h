#pragma once

namespace tarnwick
{

/// Where a kick or a roll goes, as its robot sees it. Sent by number.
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
