/*
 * Converts voxels between their order in memory and the compressed stream. Store and Restore are
 * inverse to each other and share one traversal, so a change to it affects both directions and
 * makes existing streams unreadable.
 */
#include "voxel/StoredVoxels.h"
#include <cstring>

namespace tarnwick
{

namespace
{
/// Calls `call` with each voxel's position in the stream and its index in memory.
template <class F>
void inOrderOfStream(const CubelithPoint& size, F&& call)
{
    // In a 2 x 3 x 4 grid, voxel (1,0,0) is at place 12 in the stream, after the 3 * 4 voxels with
    // x = 0, but at index 1 in memory.
    size_t place = 0;
    for (int x = 0; x < size.X; ++x)
        for (int y = 0; y < size.Y; ++y)
            for (int z = 0; z < size.Z; ++z)
                call(place++, static_cast<size_t>(x + size.X * (y + size.Y * z)));
}
} // namespace

Bytes StoredVoxels::Store(const VoxelGrid& grid)
{
    std::vector<Voxel> records(static_cast<size_t>(grid.Size.X * grid.Size.Y * grid.Size.Z));
    inOrderOfStream(grid.Size, [&](size_t place, size_t index) { records[place] = grid.Voxels[index]; });
    // The voxels are written as raw bytes, so a Voxel must occupy exactly BYTE_SIZE bytes.
    return Gzip({reinterpret_cast<const uint8_t*>(records.data()), records.size() * Voxel::BYTE_SIZE},
                GzipLevel::Fastest);
}

std::vector<Voxel> StoredVoxels::Restore(std::span<const uint8_t> stream, const CubelithPoint& size)
{
    // The stream does not contain its size. `size` must be the one it was stored with, or voxels
    // end up in wrong positions.
    std::vector<Voxel> records(static_cast<size_t>(size.X * size.Y * size.Z)), voxels(records.size());
    GunzipInto(stream, {reinterpret_cast<uint8_t*>(records.data()), records.size() * Voxel::BYTE_SIZE});
    inOrderOfStream(size, [&](size_t place, size_t index) { voxels[index] = records[place]; });
    return voxels;
}

} // namespace tarnwick
