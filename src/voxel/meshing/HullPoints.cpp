#include "voxel/meshing/HullPoints.h"
#include "voxel/meshing/Faces.h"
#include <bit>

namespace tarnwick
{

std::vector<Vector3> HullPoints(const MeshBlock& block)
{
    using Row = Occupancy::Row;
    const Occupancy occupancy(block);
    const int height = block.Size.Y + 1, depth = block.Size.Z + 1;
    // One bit for each corner of the voxel grid, in rows along x. It is set if any voxel around the corner is active.
    std::vector<Row> rows(static_cast<size_t>(height * depth));
    auto row = [&](int y, int z) -> Row& { return rows[static_cast<size_t>(z * height + y)]; };
    auto inside = [&](int y, int z)
    {
        return y < 0 || z < 0 || y >= block.Size.Y || z >= block.Size.Z
                   ? 0
                   : (occupancy.At(y, z) & occupancy.Inside()) >> 1;
    };
    for (int z = 0; z < depth; ++z)
        for (int y = 0; y < height; ++y)
        {
            const Row around = inside(y - 1, z - 1) | inside(y, z - 1) | inside(y - 1, z) | inside(y, z);
            row(y, z) = around | around << 1;
        }

    // A corner that has others on both sides of it along y, or along z, is not needed for the hull.
    std::vector<Row> outer(rows.size());
    for (int y = 0; y < height; ++y)
    {
        Row below = 0, above = 0;
        for (int z = 0; z < depth; ++z)
            outer[static_cast<size_t>(z * height + y)] = below, below |= row(y, z);
        for (int z = depth; z-- > 0; above |= row(y, z))
            outer[static_cast<size_t>(z * height + y)] &= above;
    }
    std::vector<Vector3> points;
    std::vector<Row> below(static_cast<size_t>(height));
    for (int z = 0; z < depth; ++z)
    {
        Row seen = 0;
        for (int y = 0; y < height; ++y)
            below[static_cast<size_t>(y)] = seen, seen |= row(y, z);
        seen = 0;
        for (int y = height; y-- > 0; seen |= row(y, z))
        {
            const Row all = row(y, z),
                      between = outer[static_cast<size_t>(z * height + y)] | (below[static_cast<size_t>(y)] & seen);
            if (!all)
                continue;
            const int first = std::countr_zero(all), last = 63 - std::countl_zero(all);
            if (!(between >> first & 1))
                points.push_back(CubelithPoint(first, y, z).ToVector3() * block.VoxelSize);
            if (!(between >> last & 1))
                points.push_back(CubelithPoint(last, y, z).ToVector3() * block.VoxelSize);
        }
    }
    return points;
}

} // namespace tarnwick
