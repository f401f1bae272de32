#pragma once
#include "engine/render/MeshRenderer.h"
#include "voxel/meshing/MeshGenerator.h"

namespace tarnwick
{

class ColliderContent;
class MeshCollider;
class Volume;

/// What has been made of the voxels of a template. All copies show the same mesh until they change, and one hull serves
/// them for good.
struct MadeChunks
{
    struct One
    {
        tarnwick::MeshingMode Mode;
        /// Without its frame.
        MeshBlock Block;
        std::weak_ptr<tarnwick::Mesh> Mesh;
        std::vector<Vector3> HullPoints;
        std::shared_ptr<ColliderContent> Hull;
    };
    /// Those for this block; made if there are none.
    One& Of(tarnwick::MeshingMode mode, MeshBlock block);

private:
    std::vector<std::unique_ptr<One>> _all;
};

/// One block of a frame's voxels: draws them, and is what blades and bodies touch. Its frame makes, places and refills
/// it. It has a mesh only while something of it can be seen.
class Chunk : public Component
{
public:
    /// Waits in its frame's queue.
    bool IsUpdated = false;

    /// Fills mesh and collider anew; `made` is for voxels that are still those of a template.
    void GenerateMesh(const Volume& volume, const MeshBlock& block, MadeChunks* made = nullptr);
    void RefreshMaterial(const Volume& volume);

private:
    std::shared_ptr<Mesh> _mesh; // kept while it is empty, for its memory
    bool _sharesMesh = false;
    // The last hull, and who has it.
    std::vector<Vector3> _hull;
    Ref<MeshCollider> _hulled;
};

} // namespace tarnwick
