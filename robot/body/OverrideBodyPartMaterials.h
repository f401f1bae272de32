#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Material;

/// Gives the body parts at and below its object other materials than usual, except those that have their own such
/// component. One that is not set changes nothing.
class OverrideBodyPartMaterials : public Component
{
public:
    std::shared_ptr<Material> NotTakingDamage, TakingDamage, Speaking, Dead;

    static void Describe(TypeOf<OverrideBodyPartMaterials>& type);

    /// Reaches only the parts that are shown.
    void SwapMaterials();

    void OnStarted() override { SwapMaterials(); }
};

} // namespace tarnwick
