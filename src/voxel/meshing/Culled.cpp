/*
 * Builds a mesh with one square for each visible voxel face, without merging any. Occupancy finds
 * the visible faces of a whole row at once, and QuadWriter fills the mesh lists when it goes out
 * of scope at the end.
 */
#include "voxel/meshing/Faces.h"
#include <bit>

namespace tarnwick
{

void MeshGenerator::GenerateCulled(const MeshBlock& block, const MeshLists& into)
{
    const Occupancy occupancy(block);
    QuadWriter writer(block, into);
    for (int z = 0; z < block.Size.Z; ++z)
        for (int y = 0; y < block.Size.Y; ++y)
        {
            Occupancy::Row visible[6], any = 0;
            Occupancy::Shade shade[6];
            ForSides<SOUTH, NORTH, EAST, WEST, TOP, BOTTOM>(
                [&]<Side S>()
                {
                    any |= visible[S] = occupancy.Visible<S>(y, z);
                    // Shades that are not computed stay zero, which Quad draws in the plain
                    // colour.
                    if (visible[S] && block.SelfShadeIntensity > 0)
                        shade[S] = occupancy.ShadeOf<S>(y, z);
                });
            const Voxel* row = &block.Frame.At(block.Offset.X, y + block.Offset.Y, z + block.Offset.Z);
            // Visits only voxels with at least one visible face, clearing the lowest set bit each
            // time. Bit 0 is the layer outside the block, so bit 5 is voxel x = 4.
            for (; any; any &= any - 1)
            {
                const int bit = std::countr_zero(any), x = bit - 1;
                ForSides<SOUTH, NORTH, EAST, WEST, TOP, BOTTOM>(
                    [&]<Side S>()
                    {
                        if (visible[S] >> bit & 1)
                            writer.Quad<S>({x, y, z}, 1, 1, row[x].Color, shade[S].At(bit));
                    });
            }
        }
}

} // namespace tarnwick
