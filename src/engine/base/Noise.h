#pragma once

namespace tarnwick
{

/// Smooth noise over the plane, 0 to 1 and 0.5 on average. The same point always has the same value. There is about one
/// hill or hollow per unit of length. Where both coordinates are whole numbers, the value is always 0.5.
float Noise(float x, float y);

} // namespace tarnwick
