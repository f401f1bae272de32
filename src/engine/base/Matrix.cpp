/*
 * Builds transforms from position, rotation and scale, inverts them, and takes rotation and scale
 * back out of the axes.
 */
#include "engine/base/Matrix.h"

namespace tarnwick
{

// The rotation must have unit length, otherwise the axes are distorted.
Matrix Matrix::Of(const Vector3& position, const Quaternion& q, const Vector3& scale)
{
    float xx = q.X * q.X, yy = q.Y * q.Y, zz = q.Z * q.Z;
    float xy = q.X * q.Y, xz = q.X * q.Z, yz = q.Y * q.Z;
    float wx = q.W * q.X, wy = q.W * q.Y, wz = q.W * q.Z;
    return {Vector3(1 - 2 * (yy + zz), 2 * (xy + wz), 2 * (xz - wy)) * scale.X,
            Vector3(2 * (xy - wz), 1 - 2 * (xx + zz), 2 * (yz + wx)) * scale.Y,
            Vector3(2 * (xz + wy), 2 * (yz - wx), 1 - 2 * (xx + yy)) * scale.Z, position};
}

Matrix Matrix::Inverse() const
{
    // Each cross product, divided by the determinant, is a row of the inverse. Scales of 2, 4 and
    // 5 give 40 and a first row of (20, 0, 0) / 40 = (0.5, 0, 0).
    Vector3 yz = Cross(Y, Z), zx = Cross(Z, X), xy = Cross(X, Y);
    float determinant = Dot(X, yz);
    if (std::abs(determinant) > 1e-30f)
    {
        Vector3 a = yz / determinant, b = zx / determinant, c = xy / determinant;
        Matrix inverse{{a.X, b.X, c.X}, {a.Y, b.Y, c.Y}, {a.Z, b.Z, c.Z}, {}};
        inverse.Origin = -inverse.Direction(Origin);
        return inverse;
    }
    // Without a usable determinant, each axis is inverted alone, which is exact only for
    // perpendicular axes. (2, 0, 0) becomes (0.5, 0, 0), and a zero axis stays zero.
    auto part = [](const Vector3& axis)
    {
        float square = axis.SquaredLength();
        return square > 0 ? axis / square : Vector3();
    };
    Vector3 a = part(X), b = part(Y), c = part(Z);
    Matrix inverse{{a.X, b.X, c.X}, {a.Y, b.Y, c.Y}, {a.Z, b.Z, c.Z}, {}};
    inverse.Origin = -inverse.Direction(Origin);
    return inverse;
}

Quaternion Matrix::Rotation() const { return Quaternion::Look(Z, Y); }

Vector3 Matrix::Scale() const
{
    // The axes don't reveal which one was mirrored, so X gets the sign: a scale of (1, -1, 1)
    // comes back as (-1, 1, 1).
    float mirrored = Dot(Cross(X, Y), Z) < 0 ? -1.0f : 1.0f;
    return {X.Length() * mirrored, Y.Length(), Z.Length()};
}

} // namespace tarnwick
