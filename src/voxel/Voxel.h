#pragma once
#include "engine/base/Colour.h"
#include "engine/base/Vector.h"
#include <span>

namespace tarnwick
{

enum class VoxelState : uint8_t
{
    Inactive, ///< an empty cell
    Active,   ///< solid: drawn and collided with
    Hidden    ///< knocked out; Frame::Rebuild brings it back
};

/// One cell of a frame, the same in memory as in files. It has only six bytes, so that a whole robot fits into a
/// phone's cache.
struct Voxel
{
    VoxelState State = VoxelState::Inactive;
    /// For the game's damage code; 1 marks a dying voxel.
    uint8_t Value = 0;
    Colour32 Color;

    static constexpr int BYTE_SIZE = 6;
    /// The value that tools give to new voxels.
    static constexpr uint8_t UsualValue = 128;

    bool Active() const { return State == VoxelState::Active; }
    bool operator==(const Voxel&) const = default;
};
static_assert(sizeof(Voxel) == Voxel::BYTE_SIZE && alignof(Voxel) == 1);

/// The position of a voxel in its frame.
struct CubelithPoint
{
    int X = 0, Y = 0, Z = 0;

    constexpr CubelithPoint() = default;
    constexpr CubelithPoint(int x, int y, int z) : X(x), Y(y), Z(z) {}
    /// Truncates towards zero.
    explicit CubelithPoint(const Vector3& v) : X(CutToInt(v.X)), Y(CutToInt(v.Y)), Z(CutToInt(v.Z)) {}
    Vector3 ToVector3() const { return {static_cast<float>(X), static_cast<float>(Y), static_cast<float>(Z)}; }
    bool operator==(const CubelithPoint&) const = default;
    CubelithPoint operator+(const CubelithPoint& o) const { return {X + o.X, Y + o.Y, Z + o.Z}; }
    CubelithPoint operator-(const CubelithPoint& o) const { return {X - o.X, Y - o.Y, Z - o.Z}; }
    int operator[](int axis) const { return axis == 0 ? X : axis == 1 ? Y : Z; }
    int& operator[](int axis) { return axis == 0 ? X : axis == 1 ? Y : Z; }

    template <class Type>
    static void Describe(Type& type)
    {
        type.StoredAs("Cubelith.CubelithPoint");
        type.Field("X", &CubelithPoint::X);
        type.Field("Y", &CubelithPoint::Y);
        type.Field("Z", &CubelithPoint::Z);
    }
};

/// A box of voxels, including both corners.
struct CubelithBox
{
    CubelithPoint BottomLeftFront, TopRightBack;

    CubelithBox() = default;
    /// Takes any two opposite corners.
    CubelithBox(const CubelithPoint& a, const CubelithPoint& b)
        : BottomLeftFront(std::min(a.X, b.X), std::min(a.Y, b.Y), std::min(a.Z, b.Z)),
          TopRightBack(std::max(a.X, b.X), std::max(a.Y, b.Y), std::max(a.Z, b.Z))
    {
    }
    CubelithBox(int x1, int y1, int z1, int x2, int y2, int z2)
        : CubelithBox(CubelithPoint(x1, y1, z1), CubelithPoint(x2, y2, z2))
    {
    }

    template <class Type>
    static void Describe(Type& type)
    {
        type.StoredAs("Cubelith.CubelithBox");
        type.Field("BottomLeftFront", &CubelithBox::BottomLeftFront);
        type.Field("TopRightBack", &CubelithBox::TopRightBack);
    }
};

/// A read-only view of a frame's voxels. x varies fastest.
struct VoxelGrid
{
    const Voxel* Voxels = nullptr;
    CubelithPoint Size;
    bool operator==(const VoxelGrid&) const = default;

    int Index(int x, int y, int z) const { return x + Size.X * (y + Size.Y * z); }
    bool Contains(int x, int y, int z) const
    {
        return static_cast<unsigned>(x) < static_cast<unsigned>(Size.X) &&
               static_cast<unsigned>(y) < static_cast<unsigned>(Size.Y) &&
               static_cast<unsigned>(z) < static_cast<unsigned>(Size.Z);
    }
    const Voxel& At(int x, int y, int z) const { return Voxels[Index(x, y, z)]; }
    /// Everything outside the grid is empty.
    bool IsVoxelAt(int x, int y, int z) const { return Contains(x, y, z) && At(x, y, z).Active(); }
};

} // namespace tarnwick
