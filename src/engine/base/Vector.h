#pragma once
#include "engine/base/Maths.h"

namespace tarnwick
{

/// A point or size on the screen, or any two numbers that belong together.
struct Vector2
{
    float X = 0, Y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : X(x), Y(y) {}
    bool operator==(const Vector2&) const = default;
    Vector2 operator+(Vector2 o) const { return {X + o.X, Y + o.Y}; }
    Vector2 operator-(Vector2 o) const { return {X - o.X, Y - o.Y}; }
    Vector2 operator-() const { return {-X, -Y}; }
    Vector2 operator*(float f) const { return {X * f, Y * f}; }
    Vector2 operator/(float f) const { return {X / f, Y / f}; }
    Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    Vector2& operator*=(float f) { return *this = *this * f; }
    float SquaredLength() const { return X * X + Y * Y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// The zero vector stays the zero vector.
    Vector2 Unit() const
    {
        float length = Length();
        return length > 0.00001f ? *this / length : Vector2();
    }
};
inline Vector2 operator*(float f, Vector2 v) { return v * f; }
inline float Dot(Vector2 a, Vector2 b) { return a.X * b.X + a.Y * b.Y; }
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }

/// A point, direction or scale. The world is left-handed: +x right, +y up, +z forward.
struct Vector3
{
    float X = 0, Y = 0, Z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z) : X(x), Y(y), Z(z) {}
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }

    bool operator==(const Vector3&) const = default;
    Vector3 operator+(const Vector3& o) const { return {X + o.X, Y + o.Y, Z + o.Z}; }
    Vector3 operator-(const Vector3& o) const { return {X - o.X, Y - o.Y, Z - o.Z}; }
    Vector3 operator-() const { return {-X, -Y, -Z}; }
    Vector3 operator*(float f) const { return {X * f, Y * f, Z * f}; }
    Vector3 operator/(float f) const { return {X / f, Y / f, Z / f}; }
    Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
    Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
    Vector3& operator*=(float f) { return *this = *this * f; }
    float& operator[](int axis) { return axis == 0 ? X : axis == 1 ? Y : Z; }
    float operator[](int axis) const { return axis == 0 ? X : axis == 1 ? Y : Z; }
    float SquaredLength() const { return X * X + Y * Y + Z * Z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// The zero vector stays the zero vector.
    Vector3 Unit() const
    {
        float length = Length();
        return length > 0.00001f ? *this / length : Vector3();
    }
    /// The same direction, but at most `longest` long.
    Vector3 Limited(float longest) const { return SquaredLength() > longest * longest ? Unit() * longest : *this; }
    /// The horizontal part.
    Vector3 Flat() const { return {X, 0, Z}; }
    bool IsFinite() const { return std::isfinite(X) && std::isfinite(Y) && std::isfinite(Z); }
};
inline Vector3 operator*(float f, const Vector3& v) { return v * f; }
inline float Dot(const Vector3& a, const Vector3& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
inline Vector3 Cross(const Vector3& a, const Vector3& b)
{
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
/// Multiplies component by component.
inline Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
inline float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
inline float SquaredDistance(const Vector3& a, const Vector3& b) { return (a - b).SquaredLength(); }
inline Vector3 LerpUnclamped(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * t; }
inline Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
inline Vector3 MoveTowards(const Vector3& from, const Vector3& to, float step)
{
    Vector3 way = to - from;
    float length = way.Length();
    return length <= step || length == 0 ? to : from + way * (step / length);
}
inline Vector3 Min(const Vector3& a, const Vector3& b)
{
    return {std::min(a.X, b.X), std::min(a.Y, b.Y), std::min(a.Z, b.Z)};
}
inline Vector3 Max(const Vector3& a, const Vector3& b)
{
    return {std::max(a.X, b.X), std::max(a.Y, b.Y), std::max(a.Z, b.Z)};
}
/// The part of `v` along `axis`. Zero if the axis is zero.
inline Vector3 Project(const Vector3& v, const Vector3& axis)
{
    float square = axis.SquaredLength();
    return square < 1e-15f ? Vector3() : axis * (Dot(v, axis) / square);
}
inline Vector3 ProjectOnPlane(const Vector3& v, const Vector3& normal) { return v - Project(v, normal); }
/// The unsigned angle between two directions, 0..180. Returns 0 if one of them is zero.
inline float AngleBetween(const Vector3& a, const Vector3& b)
{
    float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
    return lengths < 1e-15f ? 0.0f : std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * RadiansToDegrees;
}
/// Yaw of a direction in 0..360: 0 is +z, 90 is +x.
inline float YawOf(const Vector3& direction)
{
    return Angle360(std::atan2(direction.X, direction.Z) * RadiansToDegrees);
}
/// Pitch of a direction in 0..360. Looking slightly up gives just under 360.
inline float PitchOf(const Vector3& direction)
{
    return Angle360(-std::atan2(direction.Y, std::sqrt(direction.X * direction.X + direction.Z * direction.Z)) *
                    RadiansToDegrees);
}

} // namespace tarnwick
