#include "voxel/Chunk.h"
#include "engine/physics/MeshCollider.h"
#include "voxel/Volume.h"
#include "voxel/meshing/HullPoints.h"

namespace tarnwick
{

void Chunk::GenerateMesh(const Volume& volume, const MeshBlock& block)
{
    if (!_mesh)
        _mesh = std::make_shared<Mesh>();
    MeshGenerator::Generate(volume.MeshingMode, block,
                            {_mesh->Positions, _mesh->Colours, _mesh->Uvs, _mesh->Triangles});
    _mesh->Changed();
    const std::shared_ptr<Mesh> shown = _mesh->IsEmpty() ? nullptr : _mesh;

    MeshRenderer& renderer = *Find<MeshRenderer>();
    renderer.Mesh = shown;
    renderer.Material = volume.Material;
    if (volume.CollisionMode == CollisionMode::None)
        return;
    if (MeshCollider* collider = Find<MeshCollider>())
    {
        if (volume.CollisionMode == CollisionMode::MeshColliderConvex)
            collider->SetHull(HullPoints(block));
        else
            collider->SetMesh(shown);
    }
}

void Chunk::RefreshMaterial(const Volume& volume) { Find<MeshRenderer>()->Material = volume.Material; }

} // namespace tarnwick
