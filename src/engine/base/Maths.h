#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

namespace tarnwick
{

/// Angles are in degrees everywhere. Values that are stored, compared or sent are 32-bit floats.
inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180.0f;
inline constexpr float RadiansToDegrees = 180.0f / Pi;

/// Returns 0 for NaN.
inline float Clamp01(float value) { return value > 1 ? 1.0f : value > 0 ? value : 0.0f; }
inline float LerpUnclamped(float from, float to, float t) { return from + (to - from) * t; }
inline float Lerp(float from, float to, float t) { return LerpUnclamped(from, to, Clamp01(t)); }
/// The position of `value` between `from` and `to`, 0..1. Returns 0 if both are equal.
inline float InverseLerp(float from, float to, float value)
{
    return from == to ? 0.0f : Clamp01((value - from) / (to - from));
}
inline float MoveTowards(float from, float to, float step)
{
    return std::abs(to - from) <= step ? to : from + (to > from ? step : -step);
}
/// `value` modulo `length`, never negative.
inline float Repeat(float value, float length)
{
    return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}
inline float PingPong(float value, float length) { return length - std::abs(Repeat(value, length * 2) - length); }
/// The shortest signed turn from one angle to another, in (-180, 180].
inline float DeltaAngle(float from, float to)
{
    float delta = Repeat(to - from, 360.0f);
    return delta > 180.0f ? delta - 360.0f : delta;
}
inline float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }
/// The same angle in 0..360, 360 excluded.
inline float Angle360(float angle)
{
    float turned = Repeat(angle, 360.0f);
    return turned >= 360.0f ? 0.0f : turned;
}
/// True if the values are equal except for the rounding errors of a few operations.
inline bool Approximately(float a, float b)
{
    return std::abs(b - a) < std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 1.1754944e-37f * 8);
}
/// Rounds towards zero. Values beyond 32 bits give the nearest limit, and NaN gives 0. The result of a plain cast
/// depends on the processor.
inline int CutToInt(float value)
{
    if (std::abs(value) < 2147483648.0f)
        return static_cast<int>(value);
    return value > 0 ? INT32_MAX : value < 0 ? INT32_MIN : 0;
}
/// Rounds to nearest, halves to even.
inline int RoundToInt(float value) { return CutToInt(std::rint(value)); }
inline int CeilToInt(float value) { return CutToInt(std::ceil(value)); }
/// A sum that is clamped to the range of 32 bits.
inline int SaturatingAdd(int a, int b)
{
    return static_cast<int>(std::clamp<int64_t>(int64_t(a) + b, INT32_MIN, INT32_MAX));
}
inline float Sign(float value) { return value >= 0 ? 1.0f : -1.0f; }

} // namespace tarnwick
