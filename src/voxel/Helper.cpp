/*
 * Copies boxes of voxels between arrays and turns whole arrays by a quarter. An array is flat,
 * with x varying fastest and z slowest, so callers have to pass its size along. The three
 * rotations differ only in the sizes and the mapping they hand to `rearrange`. The swapped sizes
 * are not returned; the caller has to store them.
 */
#include "voxel/Helper.h"

namespace tarnwick
{

namespace
{
size_t count(const CubelithPoint& size) { return static_cast<size_t>(size.X * size.Y * size.Z); }

/// Moves every voxel to the position that `place` returns for it, in an array of `newSize`.
template <class F>
void rearrange(std::vector<Voxel>& voxels, const CubelithPoint& size, const CubelithPoint& newSize, F&& place)
{
    if (voxels.size() != count(size))
        return; // a frame has no voxels if its data could not be read
    // A second array is needed because writing in place would overwrite voxels that have not been
    // moved yet.
    std::vector<Voxel> turned(voxels.size());
    size_t i = 0;
    for (int z = 0; z < size.Z; ++z)
        for (int y = 0; y < size.Y; ++y)
            for (int x = 0; x < size.X; ++x)
            {
                // `i` follows the order in memory because x is the innermost loop. `place` must
                // give each voxel its own target within `newSize`.
                const CubelithPoint to = place(x, y, z);
                turned[static_cast<size_t>(to.X + newSize.X * (to.Y + newSize.Y * to.Z))] = voxels[i++];
            }
    voxels = std::move(turned);
}
} // namespace

void Helper::CopyVoxelsInBox(const std::vector<Voxel>& source, std::vector<Voxel>& dest, const CubelithBox& sourceBox,
                             const CubelithBox& destBox, const CubelithPoint& srcSize, const CubelithPoint& destSize,
                             bool activeOnly)
{
    if (source.size() < count(srcSize) || dest.size() < count(destSize))
        return;
    const VoxelGrid from{source.data(), srcSize}, into{dest.data(), destSize};
    // A source corner at x = 4 and a destination corner at x = 10 give 6, so the voxel at x = 5
    // lands at 11.
    const CubelithPoint way = destBox.BottomLeftFront - sourceBox.BottomLeftFront;
    for (int x = sourceBox.BottomLeftFront.X; x <= sourceBox.TopRightBack.X; ++x)
        for (int y = sourceBox.BottomLeftFront.Y; y <= sourceBox.TopRightBack.Y; ++y)
            for (int z = sourceBox.BottomLeftFront.Z; z <= sourceBox.TopRightBack.Z; ++z)
                if (from.Contains(x, y, z) && into.Contains(x + way.X, y + way.Y, z + way.Z) &&
                    (!activeOnly || from.At(x, y, z).Active()))
                    dest[static_cast<size_t>(into.Index(x + way.X, y + way.Y, z + way.Z))] = from.At(x, y, z);
}

void Helper::CopyVoxelsInBox(const std::vector<Voxel>& source, std::vector<Voxel>& dest, const CubelithPoint& srcSize,
                             const CubelithPoint& destSize, bool activeOnly)
{
    const CubelithPoint one(1, 1, 1);
    // The upper corner belongs to the box, hence the minus one: a size of 16 covers positions 0 to
    // 15.
    CopyVoxelsInBox(source, dest, {{}, srcSize - one}, {{}, destSize - one}, srcSize, destSize, activeOnly);
}

void Helper::RotateVoxelArrayX(std::vector<Voxel>& voxels, const CubelithPoint& size)
{
    // In a 2 x 3 x 4 array, voxel (0,0,0) moves to (0,3,0) of the new 2 x 4 x 3 array, at index 0
    // + 2 * (3 + 4 * 0) = 6.
    rearrange(voxels, size, {size.X, size.Z, size.Y},
              [&](int x, int y, int z) { return CubelithPoint(x, size.Z - 1 - z, y); });
}

void Helper::RotateVoxelArrayY(std::vector<Voxel>& voxels, const CubelithPoint& size)
{
    rearrange(voxels, size, {size.Z, size.Y, size.X},
              [&](int x, int y, int z) { return CubelithPoint(z, y, size.X - 1 - x); });
}

void Helper::RotateVoxelArrayZ(std::vector<Voxel>& voxels, const CubelithPoint& size)
{
    rearrange(voxels, size, {size.Y, size.X, size.Z},
              [&](int x, int y, int z) { return CubelithPoint(y, size.X - 1 - x, z); });
}

} // namespace tarnwick
