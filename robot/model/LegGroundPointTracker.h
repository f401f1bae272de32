#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks where a leg meets the ground. It does nothing; robots' templates may carry it.
class LegGroundPointTracker : public Component
{
};

} // namespace tarnwick
