#pragma once
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

/// How a volume's voxels become triangles. Stored as a number.
enum class MeshingMode : int32_t
{
    Greedy,  ///< adjacent faces that look the same are merged into rectangles
    Culled,  ///< one square for each visible face
    Marching ///< a smooth-edged surface
};

/// The block of voxels to mesh, and its look.
struct MeshBlock
{
    /// The whole frame, since the voxels around the block decide which faces are visible.
    VoxelGrid Frame;
    CubelithPoint Offset, Size;
    float VoxelSize = 0.1f;
    /// How far each rectangle extends beyond its edges. Hides the seams between the parts of a robot.
    float OverlapAmount = 0;
    /// How much darker a corner is if voxels in front of the face touch it.
    float SelfShadeIntensity = 0;
    bool operator==(const MeshBlock&) const = default;
};

/// Receives vertices and triangles. The previous content of the lists is replaced, and their memory is reused.
struct MeshLists
{
    std::vector<Vector3>& Positions;
    std::vector<Colour32>& Colours;
    std::vector<uint32_t>& Triangles;
    /// Texture coordinates, which voxels themselves do not need.
    std::vector<Vector2>* Uvs = nullptr;
};

/// Turns blocks of voxels into triangles. Keeps no state between calls.
///
/// Positions are relative to the block's first voxel. Faces are clockwise when seen from the front, and no two faces
/// share a vertex.
class MeshGenerator
{
public:
    /// Each row of a block is stored in one 64-bit word, with an extra bit at each end for the neighbours.
    static constexpr int LargestBlock = 62;

    static void Generate(MeshingMode mode, const MeshBlock& block, const MeshLists& into);
    static void GenerateGreedy(const MeshBlock& block, const MeshLists& into);
    static void GenerateCulled(const MeshBlock& block, const MeshLists& into);
    static void GenerateMarching(const MeshBlock& block, const MeshLists& into);
};

} // namespace tarnwick
