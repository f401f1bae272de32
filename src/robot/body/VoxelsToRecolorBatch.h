#pragma once
#include "engine/base/Colour.h"
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

/// Voxels that change colour at a certain game time.
struct VoxelsToRecolorBatch
{
    std::vector<Colour> Colors;
    std::vector<CubelithPoint> ArrayPositions;
    double TimeToRecolor = 0;

    void AddColorEntry(int x, int y, int z, const Colour& color)
    {
        Colors.push_back(color);
        ArrayPositions.emplace_back(x, y, z);
    }
};

} // namespace tarnwick
