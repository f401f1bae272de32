/*
 * Enters enabled renderers in the shared list of Shown and hands out private copies of mesh and
 * material for writing. Each renderer remembers its index in that list, so leaving needs no
 * search.
 */
#include "engine/render/MeshRenderer.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void MeshRenderer::Describe(TypeOf<MeshRenderer>& type)
{
    type.Field("Mesh", &MeshRenderer::Mesh);
    type.Field("Material", &MeshRenderer::Material);
    type.Field("CastsShadows", &MeshRenderer::CastsShadows);
    type.Field("ReceivesShadows", &MeshRenderer::ReceivesShadows);
}

Mesh& MeshRenderer::OwnMesh()
{
    // Also true after someone has assigned a different mesh, which is then copied in turn. Without
    // any mesh, an empty one is made.
    if (!_ownMesh || _ownMesh != Mesh)
        Mesh = _ownMesh = Mesh ? Mesh->Copy() : std::make_shared<tarnwick::Mesh>();
    return *_ownMesh;
}

Material& MeshRenderer::OwnMaterial()
{
    if (!_ownMaterial || _ownMaterial != Material)
        Material = _ownMaterial = Material ? Material->Copy() : std::make_shared<tarnwick::Material>();
    return *_ownMaterial;
}

Bounds MeshRenderer::Box() const { return Mesh ? Mesh->Box().Transformed(Self().ToWorld()) : Bounds(); }

void MeshRenderer::OnEnabled()
{
    Shown& shown = Shown::Here();
    _place = static_cast<int>(shown.Meshes.size());
    shown.Meshes.push_back(this);
}

void MeshRenderer::OnDisabled()
{
    Shown& shown = Shown::Here();
    // Reports the piece under which it was drawn, and forgets it so that it is not reported twice.
    if (_drawnAs >= 0)
        shown.Left.push_back(std::exchange(_drawnAs, -1));
    // The last renderer fills the gap and must learn its new index. This changes the order of the
    // list.
    MeshRenderer* last = shown.Meshes.back();
    shown.Meshes[static_cast<size_t>(_place)] = last;
    last->_place = _place;
    shown.Meshes.pop_back();
}

} // namespace tarnwick
