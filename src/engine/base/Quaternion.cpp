/*
 * Converts between unit quaternions and axes, Euler angles or directions, and blends rotations.
 * The formulas for reading and blending assume unit length. A quaternion and its negative are the
 * same rotation, so blending and measuring allow for the sign of the dot product. RotateTowards
 * builds on AngleBetween and Slerp, which leaves small angles to Lerp.
 */
#include "engine/base/Quaternion.h"

namespace tarnwick
{

Quaternion Quaternion::AroundAxis(float degrees, const Vector3& axis)
{
    Vector3 unit = axis.Unit();
    float half = degrees * DegreesToRadians * 0.5f;
    float sine = std::sin(half);
    // A quaternion holds half the angle: 90 degrees around y give (0, 0.707, 0, 0.707). A zero
    // axis gives no rotation.
    return {unit.X * sine, unit.Y * sine, unit.Z * sine, unit == Vector3() ? 1.0f : std::cos(half)};
}

Quaternion Quaternion::FromEuler(const Vector3& degrees)
{
    Vector3 half = degrees * (DegreesToRadians * 0.5f);
    float sx = std::sin(half.X), cx = std::cos(half.X);
    float sy = std::sin(half.Y), cy = std::cos(half.Y);
    float sz = std::sin(half.Z), cz = std::cos(half.Z);
    // y * x * z, written out
    return {cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz,
            cy * cx * cz + sy * sx * sz};
}

Vector3 Quaternion::Euler() const
{
    // Elements of the rotation matrix that the three angles can be read from.
    float sinePitch = 2 * (W * X - Y * Z);
    // True within about 0.26 degrees of straight up or down. This also keeps values that rounding
    // has pushed above 1 away from asin, which would return NaN.
    if (std::abs(sinePitch) > 0.99999f)
    {
        // When looking straight up or down, yaw and roll turn about the same axis. Yaw gets the whole turn.
        float yaw = std::atan2(2 * (W * Y - X * Z), 1 - 2 * (Y * Y + Z * Z));
        // With pitch 90, yaw 50 and roll 20 come back as yaw 30 and roll 0, which is the same
        // rotation.
        return {sinePitch > 0 ? 90.0f : 270.0f, Angle360(yaw * RadiansToDegrees), 0};
    }
    float pitch = std::asin(sinePitch);
    float yaw = std::atan2(2 * (W * Y + X * Z), 1 - 2 * (X * X + Y * Y));
    float roll = std::atan2(2 * (W * Z + X * Y), 1 - 2 * (X * X + Z * Z));
    return {Angle360(pitch * RadiansToDegrees), Angle360(yaw * RadiansToDegrees), Angle360(roll * RadiansToDegrees)};
}

Quaternion Quaternion::Look(const Vector3& forward, const Vector3& up)
{
    Vector3 z = forward.Unit();
    if (z == Vector3())
        return {};
    Vector3 x = Cross(up, z).Unit();
    if (x == Vector3()) // `forward` is parallel to `up`, so any roll will do
        return FromTo(Vector3::Forward(), z);
    Vector3 y = Cross(z, x);
    // x, y and z are the axes of the turned frame. Each branch divides by four times a component
    // that cannot be near zero. Looking along -z with y up, the trace is -1 and y.Y is the
    // largest, so s is 4 and q is (0, 1, 0, 0), a half turn.
    float trace = x.X + y.Y + z.Z;
    Quaternion q;
    if (trace > 0)
    {
        float s = std::sqrt(trace + 1) * 2;
        q = {(y.Z - z.Y) / s, (z.X - x.Z) / s, (x.Y - y.X) / s, s / 4};
    }
    else if (x.X > y.Y && x.X > z.Z)
    {
        float s = std::sqrt(1 + x.X - y.Y - z.Z) * 2;
        q = {s / 4, (x.Y + y.X) / s, (z.X + x.Z) / s, (y.Z - z.Y) / s};
    }
    else if (y.Y > z.Z)
    {
        float s = std::sqrt(1 + y.Y - x.X - z.Z) * 2;
        q = {(x.Y + y.X) / s, s / 4, (y.Z + z.Y) / s, (z.X - x.Z) / s};
    }
    else
    {
        float s = std::sqrt(1 + z.Z - x.X - y.Y) * 2;
        q = {(z.X + x.Z) / s, (y.Z + z.Y) / s, s / 4, (x.Y - y.X) / s};
    }
    return q.Unit();
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to)
{
    Vector3 a = from.Unit(), b = to.Unit();
    float cosine = Dot(a, b);
    if (cosine > 0.999999f || a == Vector3() || b == Vector3())
        return {};
    // For opposite directions, the cross product and 1 + cosine both vanish. Any axis at a right
    // angle to `a` will do.
    if (cosine < -0.999999f)
    {
        Vector3 side = Cross(a, Vector3::Up());
        return AroundAxis(180, side.SquaredLength() > 1e-6f ? side : Vector3::Right());
    }
    Vector3 axis = Cross(a, b);
    // Normalising halves the angle without trigonometry: at 90 degrees, the axis has length 1 and
    // W is 1, which makes 45.
    return Quaternion(axis.X, axis.Y, axis.Z, 1 + cosine).Unit();
}

Quaternion Quaternion::Unit() const
{
    float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Quaternion(X / length, Y / length, Z / length, W / length) : Quaternion();
}

Quaternion Lerp(const Quaternion& from, const Quaternion& to, float t)
{
    t = Clamp01(t);
    float sign = Dot(from, to) < 0 ? -1.0f : 1.0f;
    return Quaternion(from.X + (to.X * sign - from.X) * t, from.Y + (to.Y * sign - from.Y) * t,
                      from.Z + (to.Z * sign - from.Z) * t, from.W + (to.W * sign - from.W) * t)
        .Unit();
}

Quaternion Slerp(const Quaternion& from, const Quaternion& to, float t)
{
    t = Clamp01(t);
    float cosine = Dot(from, to);
    float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine *= sign;
    // The sine is close to zero here, and dividing by it would be imprecise. Lerp finds the sign
    // again by itself.
    if (cosine > 0.9995f)
        return Lerp(from, to, t);
    float angle = std::acos(cosine), sine = std::sin(angle);
    float a = std::sin((1 - t) * angle) / sine, b = std::sin(t * angle) / sine * sign;
    return {from.X * a + to.X * b, from.Y * a + to.Y * b, from.Z * a + to.Z * b, from.W * a + to.W * b};
}

float AngleBetween(const Quaternion& a, const Quaternion& b)
{
    // This is the cosine of half the angle, hence the doubling below. Rounding can lift it above
    // 1, where acos gives NaN.
    float cosine = std::min(std::abs(Dot(a, b)), 1.0f);
    return cosine > 0.999999f ? 0.0f : std::acos(cosine) * 2 * RadiansToDegrees;
}

Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float degrees)
{
    float angle = AngleBetween(from, to);
    // Returns `to` itself on arrival. The test for 0 prevents a division by zero if `degrees` is
    // negative.
    return angle <= degrees || angle == 0 ? to : Slerp(from, to, degrees / angle);
}

} // namespace tarnwick
