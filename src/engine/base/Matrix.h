#pragma once
#include "engine/base/Quaternion.h"

namespace tarnwick
{

/// An affine transform: three axes (the images of x, y and z, scale included) and an origin.
struct Matrix
{
    Vector3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1}, Origin;

    static Matrix Of(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
    bool operator==(const Matrix&) const = default;
    Vector3 Direction(const Vector3& v) const { return X * v.X + Y * v.Y + Z * v.Z; }
    Vector3 Point(const Vector3& v) const { return Direction(v) + Origin; }
    Matrix operator*(const Matrix& o) const
    {
        return {Direction(o.X), Direction(o.Y), Direction(o.Z), Point(o.Origin)};
    }
    /// If the transform is flattened (a scale of zero), the inverse gives zero along the lost axis.
    Matrix Inverse() const;
    Quaternion Rotation() const;
    Vector3 Scale() const;
};

} // namespace tarnwick
