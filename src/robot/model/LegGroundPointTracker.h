#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks where a leg touches the ground. It does nothing, but robots' templates may contain it.
class LegGroundPointTracker : public Component
{
};

} // namespace tarnwick
