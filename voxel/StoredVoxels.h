#pragma once
#include "engine/base/Gzip.h"
#include "engine/describe/Asset.h"
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

/// The voxels of a frame as files hold them (.frame): one gzip stream of six bytes a voxel, without a header. There x
/// runs slowest and z fastest, the other way round than in memory. All copies of a template share one.
class StoredVoxels : public Asset
{
public:
    Bytes Stream;

    static Bytes Store(const VoxelGrid& grid);
    /// Throws when the stream is damaged. What a short one does not hold is left empty.
    static std::vector<Voxel> Restore(std::span<const uint8_t> stream, const CubelithPoint& size);
};

} // namespace tarnwick
