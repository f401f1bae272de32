#pragma once
#include "voxel/Voxel.h"
#include <map>
#include <optional>
#include <tuple>

namespace tarnwick
{

/// Where a recipe paints: voxels by their place in the model, without any bounds. +x is the model's right, +y up, +z
/// its front; mirrors stand between the voxels -1 and 0.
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
    /// Without a colour it cuts.
    void Set(const CubelithPoint& at, const std::optional<Colour32>& colour);
    CubelithBox Bounds() const;

    /// With so many voxels cut from each edge.
    void Box(const CubelithBox& box, const std::optional<Colour32>& colour, int round);
    /// The largest ellipsoid in the box.
    void Ball(const CubelithBox& box, const std::optional<Colour32>& colour);
    /// The largest cylinder in the box, along an axis.
    void Rod(const CubelithBox& box, const std::optional<Colour32>& colour, int axis);

    /// A direction from which voxels are looked at.
    struct View
    {
        int Axis;
        bool FromHigh;
    };
    /// The first voxel that someone meets who looks from there along the view's axis, within the box; or none.
    std::optional<CubelithPoint> FirstSeen(const View& from, const CubelithBox& box, int u, int v) const;
    /// Other colours for what is there: all, or only what is seen from somewhere.
    void Paint(const CubelithBox& box, Colour32 colour, const std::optional<View>& from);
    /// Another colour for voxels of one colour on upper edges, which catch the light.
    void Edges(Colour32 of, Colour32 colour);
    /// Another colour for some in a hundred of one colour.
    void Speckle(Colour32 of, Colour32 colour, int percent, uint64_t seed);
    /// Another colour for some in a hundred of those that show no face.
    void PaintInside(Colour32 colour, int percent, uint64_t seed);

    /// What floats beside the rest would fall off at the first blow: a strut of its own colour joins it, round whatever
    /// is taken.
    void JoinUp(const Canvas& taken);

    /// Makes the half below 0 like the other one.
    void Mirror(int axis);
    Canvas Mirrored(int axis) const;
};

} // namespace tarnwick
