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
    /// Others hang on it, but there is nothing to see.
    bool IsJointAlone = false;
};

struct Model
{
    std::string Name;
    /// How large a voxel of 0.1 becomes.
    float Scale = 1;
    std::vector<Part> Parts;
    /// What damage lays bare: colours, one over the other, each for so many in a hundred of the voxels inside.
    std::vector<std::pair<Colour32, int>> Filling;
};

/// Reads a model's recipe, `path` below `folder` without extension. Throws DataError with file and line. The
/// instructions are described in docs/voxel-models.md.
Model ReadRecipe(const std::string& folder, const std::string& path);

} // namespace tarnwick
