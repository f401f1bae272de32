#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class MeleeImpactArea;

/// Sits on an object placed in a level and points to its hit volume. Messages identify the hit volume by the object's
/// index.
class MeleeImpactAreaReference : public Component
{
public:
    /// For hazards that are only decoration.
    bool DisableDamage = false;
    Ref<MeleeImpactArea> ImpactArea;

    static void Describe(TypeOf<MeleeImpactAreaReference>& type);
    /// All enabled references, oldest first.
    static const std::vector<Ref<MeleeImpactAreaReference>>& All();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
};

} // namespace tarnwick
