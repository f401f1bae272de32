#pragma once
#include "engine/render/MeshRenderer.h"

namespace tarnwick
{

/// Keeps what is seen inside an object fitting its outside: when its own renderer shows the picture of an outer
/// material, the inner object gets the inner material of the same place in the list.
class InnerMaterialSwapper : public Component
{
public:
    std::vector<std::shared_ptr<Material>> OuterMaterials, InnerMaterials;
    Ref<MeshRenderer> InnerObject;

    static void Describe(TypeOf<InnerMaterialSwapper>& type);
    void OnMaterialChanged();
};

} // namespace tarnwick
