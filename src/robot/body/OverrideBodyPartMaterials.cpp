/*
 * Passes one set of materials to the body parts below an object, leaving out parts that carry
 * their own set.
 */
#include "robot/body/OverrideBodyPartMaterials.h"
#include "engine/render/Material.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

void OverrideBodyPartMaterials::Describe(TypeOf<OverrideBodyPartMaterials>& type)
{
    type.Field("NotTakingDamage", &OverrideBodyPartMaterials::NotTakingDamage);
    type.Field("TakingDamage", &OverrideBodyPartMaterials::TakingDamage);
    type.Field("Speaking", &OverrideBodyPartMaterials::Speaking);
    type.Field("Dead", &OverrideBodyPartMaterials::Dead);
}

void OverrideBodyPartMaterials::SwapMaterials()
{
    // Parts with their own component are skipped, so the result does not depend on which component
    // starts first. The second test keeps the part that carries this one.
    for (MechBodyPart* part : Self().AllBelow<MechBodyPart>())
        if (const OverrideBodyPartMaterials* own = part->Find<OverrideBodyPartMaterials>(); !own || own == this)
            part->SetMaterialOverrides(NotTakingDamage, TakingDamage, Speaking, Dead);
}

} // namespace tarnwick
