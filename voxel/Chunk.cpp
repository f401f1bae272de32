/*
 * Turns a block of voxels into what is drawn and what is touched. The mesh is refilled in place
 * and goes to the renderer; the collider then takes that same mesh or a convex hull, as the
 * volume's CollisionMode says.
 */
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
    MeshCollider* collider = Find<MeshCollider>();
    if (volume.CollisionMode == CollisionMode::None || !collider)
        return;
    if (volume.CollisionMode == CollisionMode::MeshColliderConcave)
    {
        // Forgets who has the hull, so that a later change back to convex sets it again even if
        // its points are the same.
        _hulled = nullptr;
        return collider->SetMesh(shown);
    }
    // A hull costs more than the mesh, and neither colours nor most holes change it.
    std::vector<Vector3> hull = HullPoints(block);
    // Equal points aren't enough: it must be the same collider, and still convex.
    if (_hulled == collider && collider->IsConvex() && hull == _hull)
        return;
    _hull = std::move(hull);
    _hulled = collider;
    collider->SetHull(_hull);
}

void Chunk::RefreshMaterial(const Volume& volume) { Find<MeshRenderer>()->Material = volume.Material; }

} // namespace tarnwick
