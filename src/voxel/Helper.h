#pragma once
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

/// Works on whole arrays of voxels. The sizes are those of the arrays.
namespace Helper
{

/// Copies the source box to the lower corner of the destination box. Voxels outside either array are skipped. The upper
/// corner of the destination box is ignored.
void CopyVoxelsInBox(const std::vector<Voxel>& source, std::vector<Voxel>& dest, const CubelithBox& sourceBox,
                     const CubelithBox& destBox, const CubelithPoint& srcSize, const CubelithPoint& destSize,
                     bool activeOnly);
void CopyVoxelsInBox(const std::vector<Voxel>& source, std::vector<Voxel>& dest, const CubelithPoint& srcSize,
                     const CubelithPoint& destSize, bool activeOnly);

/// Rotates by a quarter turn about an axis. The sizes along the other two axes are swapped.
void RotateVoxelArrayX(std::vector<Voxel>& voxels, const CubelithPoint& srcSize);
void RotateVoxelArrayY(std::vector<Voxel>& voxels, const CubelithPoint& srcSize);
void RotateVoxelArrayZ(std::vector<Voxel>& voxels, const CubelithPoint& srcSize);

} // namespace Helper

} // namespace tarnwick
