#pragma once
#include "combat/weapons/MeleeImpactArea.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// The hit volume of a hammer that stands in a level.
class NonMovingHammerMeleeArea : public MeleeImpactArea
{
public:
    void TryCreateImpactVFX(const Vector3& /*vfxPosition*/) { NotYet(); }
};

} // namespace tarnwick
