/*
 * Lines up separate volumes end to end in a grid. GetPartReferences finds the children by name and
 * fills a flat list, and the other methods reach the volumes through Part, which reads that list.
 * It is filled when the component starts, or later if it is still empty, so GetPartReferences has
 * to be called again after the grid sizes or the children change.
 */
#include "voxel/MultiPartVolume.h"
#include "engine/base/Text.h"

namespace tarnwick
{

void MultiPartVolume::Describe(TypeOf<MultiPartVolume>& type)
{
    type.Field("XSize", &MultiPartVolume::XSize).Range(0, 1000);
    type.Field("YSize", &MultiPartVolume::YSize).Range(0, 1000);
    type.Field("ZSize", &MultiPartVolume::ZSize).Range(0, 1000);
    type.Field("Pivot", &MultiPartVolume::Pivot);
}

Found<Volume> MultiPartVolume::Part(int x, int y, int z) const
{
    // z varies fastest: in a 2 x 3 x 4 grid, cell (1,2,3) has the index (1 * 3 + 2) * 4 + 3 = 23,
    // the last of 24.
    return _volumes.empty() ? nullptr : _volumes.at(static_cast<size_t>((x * YSize + y) * ZSize + z)).Get();
}

void MultiPartVolume::GetPartReferences()
{
    _volumes.clear();
    for (int x = 0; x < XSize; ++x)
        for (int y = 0; y < YSize; ++y)
            for (int z = 0; z < ZSize; ++z)
            {
                // Added even if no child matches, so that a hole keeps its place and the indices
                // in Part stay right.
                Ref<Volume>& part = _volumes.emplace_back();
                for (Object* child : Self().Children())
                    if (size_t at = child->Name.find('(');
                        at != std::string::npos && child->Name.substr(at) == Format("({0},{1},{2})", x, y, z))
                        if (Volume* volume = child->Find<Volume>())
                            part = volume;
            }
}

void MultiPartVolume::RepositionParts()
{
    if (_volumes.empty())
        GetPartReferences();
    Vector3 at = -Pivot;
    for (int x = 0; x < XSize; ++x)
    {
        at.Y = -Pivot.Y;
        for (int y = 0; y < YSize; ++y)
        {
            at.Z = -Pivot.Z;
            for (int z = 0; z < ZSize; ++z)
                if (Volume* part = Part(x, y, z))
                {
                    part->Self().SetPosition(at);
                    at.Z += part->VoxelSize * static_cast<float>(part->ZSize);
                }
            // The part at z = 0 sets the height of the whole row; a hole there adds nothing.
            if (Volume* first = Part(x, y, 0))
                at.Y += first->VoxelSize * static_cast<float>(first->YSize);
        }
        if (Volume* first = Part(x, 0, 0))
            at.X += first->VoxelSize * static_cast<float>(first->XSize);
    }
}

void MultiPartVolume::SetPivotToCenter()
{
    if (_volumes.empty())
        GetPartReferences();
    const CubelithPoint cells(XSize, YSize, ZSize);
    Vector3 longest;
    for (int axis = 0; axis < 3; ++axis)
    {
        // The two other axes; for axis 1 they are 2 and 0.
        const int u = (axis + 1) % 3, v = (axis + 2) % 3;
        CubelithPoint at;
        for (at[u] = 0; at[u] < cells[u]; ++at[u])
            for (at[v] = 0; at[v] < cells[v]; ++at[v])
            {
                // Length of one row along `axis`, without its holes. Two parts of 16 voxels of
                // size 0.1 give 3.2, which puts the pivot at 1.6 if no row is longer.
                float length = 0;
                for (at[axis] = 0; at[axis] < cells[axis]; ++at[axis])
                    if (Volume* part = Part(at.X, at.Y, at.Z))
                        length += part->VoxelSize *
                                  static_cast<float>(CubelithPoint(part->XSize, part->YSize, part->ZSize)[axis]);
                longest[axis] = std::max(longest[axis], length);
            }
    }
    Pivot = longest / 2;
    RepositionParts();
}

} // namespace tarnwick
