#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class MeleeImpactArea;

/// Stands on an object placed in a level, and leads to its hit volume: messages name that by the object's index.
class MeleeImpactAreaReference : public Component
{
public:
    /// The hazard is only there to be looked at.
    bool DisableDamage = false;
    Ref<MeleeImpactArea> ImpactArea;

    static void Describe(TypeOf<MeleeImpactAreaReference>& type);
    /// Those that are enabled, the oldest first.
    static const std::vector<Ref<MeleeImpactAreaReference>>& All();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
};

} // namespace tarnwick
