/*
 * Picks the inner object's material by looking up the texture of its own renderer's material in a
 * list of outer materials.
 */
#include "voxel/InnerMaterialSwapper.h"

namespace tarnwick
{

void InnerMaterialSwapper::Describe(TypeOf<InnerMaterialSwapper>& type)
{
    type.Field("OuterMaterials", &InnerMaterialSwapper::OuterMaterials);
    type.Field("InnerMaterials", &InnerMaterialSwapper::InnerMaterials);
    type.Field("InnerObject", &InnerMaterialSwapper::InnerObject);
    type.Method("OnMaterialChanged", &InnerMaterialSwapper::OnMaterialChanged);
}

void InnerMaterialSwapper::OnMaterialChanged()
{
    const std::shared_ptr<Texture> outside = Find<MeshRenderer>()->Material->Texture();
    // Entries without a partner in the other list are ignored. If several outer materials share
    // the texture, the last one wins.
    for (size_t i = 0; i < std::min(OuterMaterials.size(), InnerMaterials.size()); ++i)
        if (OuterMaterials[i]->Texture() == outside)
            InnerObject->Material = InnerMaterials[i];
}

} // namespace tarnwick
