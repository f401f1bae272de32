#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Where the humans hide, and the last stretch of the way there.
class HideoutBuilding : public Component
{
public:
    void AdvanceToNextTravelTarget() { NotYet(); }
    /// None past the end.
    Object* GetCurrentTravelTarget() const
    {
        NotYet();
        return nullptr;
    }
};

} // namespace tarnwick
