#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Shows a mesh at the position of its object. Mesh and material can both be replaced at any time.
class MeshRenderer : public Component
{
public:
    std::shared_ptr<tarnwick::Mesh> Mesh;
    std::shared_ptr<tarnwick::Material> Material;
    bool CastsShadows = true;
    bool ReceivesShadows = true;

    static void Describe(TypeOf<MeshRenderer>& type);

    /// Returns a mesh that no other renderer shares, for writing. The current mesh is copied on the first call.
    tarnwick::Mesh& OwnMesh();
    /// Does the same for the material.
    tarnwick::Material& OwnMaterial();
    /// In world space. Empty without a mesh.
    Bounds Box() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::shared_ptr<tarnwick::Mesh> _ownMesh;
    std::shared_ptr<tarnwick::Material> _ownMaterial;
    friend class Batches;
    int _place = -1;   // index in Shown::Meshes
    int _drawnAs = -1; // index in the pieces of Batches
};

} // namespace tarnwick
