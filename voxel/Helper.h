#pragma once
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

/// Works on whole arrays of voxels; sizes are those of the arrays.
namespace Helper
{

/// Copies box onto box, corner on corner, as far as both arrays reach; the second box's far corner does not count.
void CopyVoxelsInBox(const std::vector<Voxel>& source, std::vector<Voxel>& dest, const CubelithBox& sourceBox,
                     const CubelithBox& destBox, const CubelithPoint& srcSize, const CubelithPoint& destSize,
                     bool activeOnly);
void CopyVoxelsInBox(const std::vector<Voxel>& source, std::vector<Voxel>& dest, const CubelithPoint& srcSize,
                     const CubelithPoint& destSize, bool activeOnly);

/// A quarter turn about an axis. The two other sizes change places.
void RotateVoxelArrayX(std::vector<Voxel>& voxels, const CubelithPoint& srcSize);
void RotateVoxelArrayY(std::vector<Voxel>& voxels, const CubelithPoint& srcSize);
void RotateVoxelArrayZ(std::vector<Voxel>& voxels, const CubelithPoint& srcSize);

} // namespace Helper

} // namespace tarnwick
