#pragma once
#include "voxel/meshing/MeshGenerator.h"

namespace tarnwick
{

/// Corners of a block's active voxels, counted from its first voxel, whose convex hull is that of all of them: only
/// those that are the outermost of their line along each axis.
std::vector<Vector3> HullPoints(const MeshBlock& block);

} // namespace tarnwick
