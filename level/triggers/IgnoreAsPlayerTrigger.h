#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a collider of a robot that zones and hazards do not take for the robot: a beam, a kick's reach.
class IgnoreAsPlayerTrigger : public Component
{
};

} // namespace tarnwick
