#pragma once
#include "engine/render/MeshRenderer.h"
#include "voxel/meshing/MeshGenerator.h"

namespace tarnwick
{

class MeshCollider;
class Volume;

/// One block of a frame's voxels: draws them, and is what blades and bodies touch. Its frame makes, places and refills
/// it. It has a mesh only while something of it can be seen.
class Chunk : public Component
{
public:
    /// Waits in its frame's queue.
    bool IsUpdated = false;

    /// Fills mesh and collider anew.
    void GenerateMesh(const Volume& volume, const MeshBlock& block);
    void RefreshMaterial(const Volume& volume);

private:
    std::shared_ptr<Mesh> _mesh; // kept while it is empty, for its memory
    // The last hull, and who has it.
    std::vector<Vector3> _hull;
    Ref<MeshCollider> _hulled;
};

} // namespace tarnwick
