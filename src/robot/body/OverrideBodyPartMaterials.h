#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Material;

/// Changes the materials of the body parts on and below its object, except for parts that have their own component of
/// this type. A material that is null changes nothing.
class OverrideBodyPartMaterials : public Component
{
public:
    std::shared_ptr<Material> NotTakingDamage, TakingDamage, Speaking, Dead;

    static void Describe(TypeOf<OverrideBodyPartMaterials>& type);

    /// Only affects active parts.
    void SwapMaterials();

    void OnStarted() override { SwapMaterials(); }
};

} // namespace tarnwick
