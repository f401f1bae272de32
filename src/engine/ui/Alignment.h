#pragma once

namespace tarnwick
{

/// Where content is placed inside a larger rectangle.
enum class Alignment
{
    UpperLeft,
    UpperCentre,
    UpperRight,
    MiddleLeft,
    MiddleCentre,
    MiddleRight,
    LowerLeft,
    LowerCentre,
    LowerRight
};

/// 0 at the left, 1 at the right.
inline float AcrossOf(Alignment alignment) { return static_cast<float>(static_cast<int>(alignment) % 3) / 2; }
/// 0 at the top, 1 at the bottom.
inline float DownOf(Alignment alignment) { return static_cast<float>(static_cast<int>(alignment) / 3) / 2; }

} // namespace tarnwick
