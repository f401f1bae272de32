#pragma once
#include "voxel/Voxel.h"
#include <vector>

namespace tarnwick
{

/// How a volume's voxels become triangles. Stored as the number.
enum class MeshingMode : int32_t
{
    Greedy,  ///< faces of one plane and look are joined into rectangles
    Culled,  ///< one square for each visible face
    Marching ///< a smooth-edged surface
};

/// The block of voxels to mesh, and how it is to look.
struct MeshBlock
{
    /// The whole frame: what lies around the block decides which faces are seen.
    VoxelGrid Frame;
    CubelithPoint Offset, Size;
    float VoxelSize = 0.1f;
    /// Every rectangle reaches that much further on each side; hides seams between the parts of a robot.
    float OverlapAmount = 0;
    /// How much darker corners are that voxels in front of the face crowd.
    float SelfShadeIntensity = 0;
    bool operator==(const MeshBlock&) const = default;
};

/// Where vertices and triangles go. What the lists held is gone, their memory is used again.
struct MeshLists
{
    std::vector<Vector3>& Positions;
    std::vector<Colour32>& Colours;
    std::vector<Vector2>& Uvs;
    std::vector<uint32_t>& Triangles;
};

/// Turns blocks of voxels into triangles. Keeps nothing between two calls.
///
/// Positions count from the block's first voxel. Faces wind clockwise for who looks at them, and no two faces share a
/// vertex.
class MeshGenerator
{
public:
    /// A block's rows are bits of one machine word, with a bit on each side for the neighbours.
    static constexpr int LargestBlock = 62;

    static void Generate(MeshingMode mode, const MeshBlock& block, const MeshLists& into);
    static void GenerateGreedy(const MeshBlock& block, const MeshLists& into);
    static void GenerateCulled(const MeshBlock& block, const MeshLists& into);
    static void GenerateMarching(const MeshBlock& block, const MeshLists& into);
};

} // namespace tarnwick
