#pragma once
#include "voxel/Voxel.h"
#include <map>
#include <optional>
#include <tuple>

namespace tarnwick
{

/// The space in which a recipe paints: voxels by their position in the model, without limits. +x is the model's right,
/// +y is up, +z is its front. Mirror planes are between the voxels -1 and 0.
class Canvas
{
public:
    struct Less
    {
        bool operator()(const CubelithPoint& a, const CubelithPoint& b) const
        {
            return std::tie(a.Z, a.Y, a.X) < std::tie(b.Z, b.Y, b.X);
        }
    };
    std::map<CubelithPoint, Colour32, Less> Voxels;

    bool Has(const CubelithPoint& at) const { return Voxels.contains(at); }
    /// Removes the voxel if there is no colour.
    void Set(const CubelithPoint& at, const std::optional<Colour32>& colour);
    CubelithBox Bounds() const;

    /// Fills the box, with `round` voxels cut from each edge.
    void Box(const CubelithBox& box, const std::optional<Colour32>& colour, int round);
    /// Fills the largest ellipsoid that fits into the box.
    void Ball(const CubelithBox& box, const std::optional<Colour32>& colour);
    /// Fills the largest cylinder along an axis that fits into the box.
    void Rod(const CubelithBox& box, const std::optional<Colour32>& colour, int axis);

    /// A direction from which voxels are seen.
    struct View
    {
        int Axis;
        bool FromHigh;
    };
    /// Returns the first voxel in the box that is visible from there along the view's axis. Empty if there is none.
    std::optional<CubelithPoint> FirstSeen(const View& from, const CubelithBox& box, int u, int v) const;
    /// Recolours existing voxels: all of them, or only those visible from a direction.
    void Paint(const CubelithBox& box, Colour32 colour, const std::optional<View>& from);
    /// Recolours voxels of one colour on upper edges, which catch the light.
    void Edges(Colour32 of, Colour32 colour);
    /// Recolours a percentage of the voxels of one colour.
    void Speckle(Colour32 of, Colour32 colour, int percent, uint64_t seed);
    /// Recolours a percentage of the voxels that have no visible face.
    void PaintInside(Colour32 colour, int percent, uint64_t seed);

    /// Connects loose pieces to the rest, since they would fall off at the first blow. Each gets a strut in its own
    /// colour that avoids the voxels in `taken`.
    void JoinUp(const Canvas& taken);

    /// Replaces the half below 0 with a mirror image of the other half.
    void Mirror(int axis);
    Canvas Mirrored(int axis) const;
};

} // namespace tarnwick
