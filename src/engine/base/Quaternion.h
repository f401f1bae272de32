#pragma once
#include "engine/base/Vector.h"

namespace tarnwick
{

/// A rotation. Euler angles are in degrees, applied in the order z, x, y (yaw outermost), and read back in 0..360.
struct Quaternion
{
    float X = 0, Y = 0, Z = 0, W = 1;

    constexpr Quaternion() = default;
    constexpr Quaternion(float x, float y, float z, float w) : X(x), Y(y), Z(z), W(w) {}
    static Quaternion FromEuler(const Vector3& degrees);
    static Quaternion AroundAxis(float degrees, const Vector3& axis);
    /// Looks along `forward`, with its top towards `up`. No rotation if `forward` is zero.
    static Quaternion Look(const Vector3& forward, const Vector3& up = Vector3::Up());
    /// The shortest rotation from one direction to another.
    static Quaternion FromTo(const Vector3& from, const Vector3& to);

    bool operator==(const Quaternion&) const = default;
    Quaternion operator*(const Quaternion& o) const
    {
        return {W * o.X + X * o.W + Y * o.Z - Z * o.Y, W * o.Y + Y * o.W + Z * o.X - X * o.Z,
                W * o.Z + Z * o.W + X * o.Y - Y * o.X, W * o.W - X * o.X - Y * o.Y - Z * o.Z};
    }
    Vector3 operator*(const Vector3& v) const
    {
        Vector3 axis(X, Y, Z);
        Vector3 twice = Cross(axis, v) * 2;
        return v + twice * W + Cross(axis, twice);
    }
    Quaternion Inverse() const
    {
        float square = X * X + Y * Y + Z * Z + W * W;
        return square > 0 ? Quaternion(-X / square, -Y / square, -Z / square, W / square) : Quaternion();
    }
    Quaternion Unit() const;
    Vector3 Euler() const;
};
inline float Dot(const Quaternion& a, const Quaternion& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W; }
/// Normalised linear interpolation along the shorter way. `t` is clamped to 0..1.
Quaternion Lerp(const Quaternion& from, const Quaternion& to, float t);
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float t);
/// The angle between two rotations, 0..180.
float AngleBetween(const Quaternion& a, const Quaternion& b);
/// Turns towards `to` by at most `degrees`.
Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float degrees);

} // namespace tarnwick
