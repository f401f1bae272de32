#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The ghost opens the garbage gate for the player.
class GhostLowerForcefieldCutscene : public Component
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
