#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a place of a level to which a robot may leap once it has dropped its bombs.
class FleetOverseerJumpPoint : public Component
{
};

} // namespace tarnwick
