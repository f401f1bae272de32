/*
 * Builds the mesh and collider for a block of voxels. If the caller passes a MadeChunks, results
 * are looked up there first and stored there for other copies.
 */
#include "voxel/Chunk.h"
#include "engine/physics/ColliderContent.h"
#include "engine/physics/MeshCollider.h"
#include "voxel/Volume.h"
#include "voxel/meshing/HullPoints.h"

namespace tarnwick
{

MadeChunks::One& MadeChunks::Of(tarnwick::MeshingMode mode, MeshBlock block)
{
    // Copies have frames of their own, so blocks would not match with the frame included.
    block.Frame = {};
    for (const std::unique_ptr<One>& one : _all)
        if (one->Mode == mode && one->Block == block)
            return *one;
    // Held by pointer, so references returned earlier stay valid when the list grows.
    return *_all.emplace_back(std::make_unique<One>(One{mode, block, {}, {}, {}}));
}

void Chunk::GenerateMesh(const Volume& volume, const MeshBlock& block, MadeChunks* made)
{
    MadeChunks::One* one = made ? &made->Of(volume.MeshingMode, block) : nullptr;
    // The entry does not keep the mesh alive. Once no chunk uses it, it is generated again.
    if (const std::shared_ptr<Mesh> known = one ? one->Mesh.lock() : nullptr)
        _mesh = known;
    else
    {
        // Other copies may still show a shared mesh, so it must not be overwritten.
        if (!_mesh || _sharesMesh)
            _mesh = std::make_shared<Mesh>();
        MeshGenerator::Generate(volume.MeshingMode, block, {_mesh->Positions, _mesh->Colours, _mesh->Triangles});
        _mesh->Changed();
        if (one)
            one->Mesh = _mesh;
    }
    _sharesMesh = one != nullptr;
    const std::shared_ptr<Mesh> shown = _mesh->IsEmpty() ? nullptr : _mesh;

    MeshRenderer& renderer = *Find<MeshRenderer>();
    renderer.Mesh = shown;
    renderer.Material = volume.Material;
    MeshCollider* collider = Find<MeshCollider>();
    if (volume.CollisionMode == CollisionMode::None || !collider)
        return;
    if (volume.CollisionMode == CollisionMode::MeshColliderConcave)
    {
        // Makes sure that the hull is set again if the mode changes back.
        _hulled = nullptr;
        return collider->SetMesh(shown);
    }
    // Making a hull costs more than making the mesh, and neither colours nor most holes change it.
    std::vector<Vector3> hull = one && one->Hull ? one->HullPoints : HullPoints(block);
    // An equal hull is not enough: the collider may have been replaced or may hold a concave mesh.
    if (_hulled == collider && collider->IsConvex() && hull == _hull)
        return;
    _hull = std::move(hull);
    _hulled = collider;
    if (!one)
        return collider->SetHull(_hull);
    if (!one->Hull)
        one->HullPoints = _hull, one->Hull = ColliderContent::Hull(_hull);
    collider->ShareHull(one->Hull);
}

void Chunk::RefreshMaterial(const Volume& volume) { Find<MeshRenderer>()->Material = volume.Material; }

} // namespace tarnwick
