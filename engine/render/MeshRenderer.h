#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Shows a mesh where its object is. Both mesh and material may be swapped at any time.
class MeshRenderer : public Component
{
public:
    std::shared_ptr<tarnwick::Mesh> Mesh;
    std::shared_ptr<tarnwick::Material> Material;
    bool CastsShadows = true;
    bool ReceivesShadows = true;

    static void Describe(TypeOf<MeshRenderer>& type);

    /// A mesh that no other renderer shares: the one it has is copied at the first call. Write to this one.
    tarnwick::Mesh& OwnMesh();
    /// The same for the material.
    tarnwick::Material& OwnMaterial();
    /// In the world; empty without a mesh.
    Bounds Box() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::shared_ptr<tarnwick::Mesh> _ownMesh;
    std::shared_ptr<tarnwick::Material> _ownMaterial;
    friend class Batches;
    int _place = -1;   // in Shown::Meshes
    int _drawnAs = -1; // its entry in Batches
};

} // namespace tarnwick
