#pragma once
#include "engine/render/MeshRenderer.h"
#include "voxel/meshing/MeshGenerator.h"

namespace tarnwick
{

class ColliderContent;
class MeshCollider;
class Volume;

/// Meshes and hulls made from the voxels of a template, shared by all its copies. A copy uses the shared mesh until its
/// voxels change. The hull is shared for good.
struct MadeChunks
{
    struct One
    {
        tarnwick::MeshingMode Mode;
        /// The block that was meshed, with an empty `Frame`.
        MeshBlock Block;
        std::weak_ptr<tarnwick::Mesh> Mesh;
        std::vector<Vector3> HullPoints;
        std::shared_ptr<ColliderContent> Hull;
    };
    /// Returns the entry for this mode and block, and creates it if there is none.
    One& Of(tarnwick::MeshingMode mode, MeshBlock block);

private:
    std::vector<std::unique_ptr<One>> _all;
};

/// One block of a frame's voxels. It draws them, and its collider is what blades and bodies touch. The frame creates,
/// places and updates it. It has a mesh only while any of its voxels is visible.
class Chunk : public Component
{
public:
    /// True while it is in its frame's update queue.
    bool IsUpdated = false;

    /// Rebuilds mesh and collider. Pass `made` only if the voxels are still those of a template.
    void GenerateMesh(const Volume& volume, const MeshBlock& block, MadeChunks* made = nullptr);
    void RefreshMaterial(const Volume& volume);

private:
    std::shared_ptr<Mesh> _mesh; // kept while it is empty, to reuse its memory
    bool _sharesMesh = false;
    // The last hull, and the collider that has it.
    std::vector<Vector3> _hull;
    Ref<MeshCollider> _hulled;
};

} // namespace tarnwick
