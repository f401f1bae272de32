#pragma once
#include "engine/base/Matrix.h"
#include <limits>

namespace tarnwick
{

/// An axis-aligned box. A new one is empty, and grows to include what is added.
struct Bounds
{
    Vector3 Min = Vector3::One() * std::numeric_limits<float>::max();
    Vector3 Max = Vector3::One() * std::numeric_limits<float>::lowest();

    static Bounds Around(const Vector3& centre, const Vector3& size) { return {centre - size / 2, centre + size / 2}; }
    bool operator==(const Bounds&) const = default;
    bool IsEmpty() const { return Min.X > Max.X; }
    Vector3 Centre() const { return IsEmpty() ? Vector3() : (Min + Max) / 2; }
    Vector3 Size() const { return IsEmpty() ? Vector3() : Max - Min; }
    Vector3 Extents() const { return Size() / 2; }
    void Add(const Vector3& point) { Min = tarnwick::Min(Min, point), Max = tarnwick::Max(Max, point); }
    void Add(const Bounds& other)
    {
        if (!other.IsEmpty())
            Add(other.Min), Add(other.Max);
    }
    void Grow(float everywhere) { Min -= Vector3::One() * everywhere, Max += Vector3::One() * everywhere; }
    bool Contains(const Vector3& p) const
    {
        return p.X >= Min.X && p.X <= Max.X && p.Y >= Min.Y && p.Y <= Max.Y && p.Z >= Min.Z && p.Z <= Max.Z;
    }
    bool Overlaps(const Bounds& o) const
    {
        return Min.X <= o.Max.X && Max.X >= o.Min.X && Min.Y <= o.Max.Y && Max.Y >= o.Min.Y && Min.Z <= o.Max.Z &&
               Max.Z >= o.Min.Z;
    }
    Vector3 ClosestPoint(const Vector3& p) const { return tarnwick::Max(Min, tarnwick::Min(Max, p)); }
    /// The axis-aligned box around this one after a transform.
    Bounds Transformed(const Matrix& by) const
    {
        if (IsEmpty())
            return *this;
        Vector3 half = Extents();
        Vector3 x = by.X * half.X, y = by.Y * half.Y, z = by.Z * half.Z;
        Vector3 reach(std::abs(x.X) + std::abs(y.X) + std::abs(z.X), std::abs(x.Y) + std::abs(y.Y) + std::abs(z.Y),
                      std::abs(x.Z) + std::abs(y.Z) + std::abs(z.Z));
        Vector3 centre = by.Point(Centre());
        return {centre - reach, centre + reach};
    }
};

/// A rectangle. X and Y are its lower-left corner, or its upper-left one where y points down.
struct Rect
{
    float X = 0, Y = 0, Width = 0, Height = 0;
    bool operator==(const Rect&) const = default;
    bool Contains(Vector2 p) const { return p.X >= X && p.X < X + Width && p.Y >= Y && p.Y < Y + Height; }
};

/// `Direction` has length one.
struct Ray
{
    Vector3 Origin, Direction;
    Vector3 At(float distance) const { return Origin + Direction * distance; }
};

} // namespace tarnwick
