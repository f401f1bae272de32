#pragma once

namespace tarnwick
{

/// Smooth noise over the plane, 0 to 1 and 0.5 on average, the same at every call: it wanders by about one hill or
/// hollow for each step of 1. At points where both coordinates are whole it is always 0.5.
float Noise(float x, float y);

} // namespace tarnwick
