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
    /// The part that it is attached to. Empty for the first.
    std::string Parent;
    /// The point that it rotates around, in voxels. Whole numbers are corners between voxels.
    Vector3 Joint;
    Canvas Voxels;
    /// Only a joint that others are attached to, without voxels.
    bool IsJointAlone = false;
};

struct Model
{
    std::string Name;
    /// Scales the part; a voxel measures 0.1 by default.
    float Scale = 1;
    std::vector<Part> Parts;
    /// Colours inside, which damage reveals. They are applied one after the other, each to a percentage of the inner
    /// voxels.
    std::vector<std::pair<Colour32, int>> Filling;
};

/// Reads a model's recipe. `path` is relative to `folder` and has no extension. Throws DataError with file and line.
/// docs/voxel-models.md describes the instructions.
Model ReadRecipe(const std::string& folder, const std::string& path);

} // namespace tarnwick
