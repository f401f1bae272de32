#pragma once
#include "tools/voxels/Canvas.h"
#include <string>
#include <vector>

namespace tarnwick
{

/// One piece of a model, with voxels in the model's own space.
struct Part
{
    std::string Name;
    /// The part that it hangs on; empty for the first.
    std::string Parent;
    /// The point that it turns about, counted in voxels; whole numbers are corners between voxels.
    Vector3 Joint;
    Canvas Voxels;
};

struct Model
{
    std::string Name;
    /// How large a voxel of 0.1 becomes.
    float Scale = 1;
    std::vector<Part> Parts;
};

/// Reads a model's recipe (.voxels). One instruction a line, done from top to bottom; "//" begins a comment. Every
/// place is a range for x, y and z, such as -3..3 or 5; * means all there is.
///
///   use palettes/Metal                   reads another recipe first: colours for all
///   scale 0.5                            how large a voxel of 0.1 becomes
///   colour steel s #5A6478               a name and a letter for pictures; "glow" behind it, or "glow 0.5", makes it
///   shine part Head on Neck at 0 27 0          what follows is the head; it turns about that point box steel
///   -4..3 27..33 -3..4         "round 1" behind it cuts so much from its edges ball steel X Y Z                     an
///   ellipsoid; with "none" for a colour, shapes cut rod steel y X Y Z                    a cylinder along an axis
///   paint red X Y Z                      colours what is there; with "from front" only what is seen from there
///   edges steel light                    another colour for upper edges, which catch the light
///   speckle steel rust 5 seed 3          five in a hundred of them
///   mirror                               makes the part's left half like its right one; "mirror y" the lower like the
///   upper slab z 0..1 at -4 12                 a picture in letters, so thick along that axis; its lower left corner
///   lies at those
///     .ss.                               two places. Columns run along x (along z in a slab along x), rows upwards
///     (along z ssss                               in a slab along y). '.' leaves what is there, '#' cuts
///   picture front at -3 28               the same painted onto what is seen from a side
///     .ee.
///   twins R L                            for each part whose name ends in R a mirrored one ending in L
Model ReadRecipe(const std::string& folder, const std::string& path);

} // namespace tarnwick
