#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets a robot scatter bombs round itself.
class BombDropper : public Component
{
public:
    /// Calls when all are out.
    void DropBombsThen(Object* /*spawnPoint*/, Callback<> /*completeCallback*/) { NotYet(); }
};

} // namespace tarnwick
