#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Drags along whoever stands on it.
class ConveyorBelt : public Component
{
public:
    virtual Vector3 GetCurrentMoveSpeed() const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
