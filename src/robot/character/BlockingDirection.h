#pragma once

namespace tarnwick
{

/// Where a robot holds its weapon against a stroke. Sent by number.
enum class BlockingDirection : int
{
    None,
    Left,
    Right,
    UpLeft,
    UpRight
};

} // namespace tarnwick
