#pragma once
#include "engine/base/Gzip.h"
#include "engine/describe/Asset.h"
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

/// The voxels of a frame as they are stored in files (.frame): one gzip stream with six bytes per voxel and no header.
/// In the stream, x varies slowest and z fastest, the opposite of the order in memory. All copies of a template share
/// one object.
class StoredVoxels : public Asset
{
public:
    Bytes Stream;

    static Bytes Store(const VoxelGrid& grid);
    /// Throws if the stream is damaged. If it is too short, the remaining voxels are left empty.
    static std::vector<Voxel> Restore(std::span<const uint8_t> stream, const CubelithPoint& size);
};

} // namespace tarnwick
