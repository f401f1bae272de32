#pragma once
#include "voxel/meshing/MeshGenerator.h"

namespace tarnwick
{

/// Returns corners of a block's active voxels, relative to its first voxel. Their convex hull is the same as that of
/// all corners: only corners that are the outermost in their line along each axis are included.
std::vector<Vector3> HullPoints(const MeshBlock& block);

} // namespace tarnwick
