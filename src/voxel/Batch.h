#pragma once
#include "engine/world/Ref.h"
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

class Volume;

/// A voxel that was removed from its volume, with the colour it had on screen.
struct BatchVoxel
{
    tarnwick::Voxel Voxel;
    CubelithPoint ArrayPosition;
    Vector3 WorldPosition;
};

/// Voxels blown out of one volume, in the order they were found.
struct Batch
{
    Ref<Volume> VoxelObject;
    std::vector<BatchVoxel> Voxels;
};

} // namespace tarnwick
