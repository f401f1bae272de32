#pragma once
#include "engine/render/MeshRenderer.h"

namespace tarnwick
{

/// Keeps the inside of an object matched to its outside. When its own renderer shows the texture of an outer material,
/// the inner object gets the inner material with the same index.
class InnerMaterialSwapper : public Component
{
public:
    std::vector<std::shared_ptr<Material>> OuterMaterials, InnerMaterials;
    Ref<MeshRenderer> InnerObject;

    static void Describe(TypeOf<InnerMaterialSwapper>& type);
    void OnMaterialChanged();
};

} // namespace tarnwick
