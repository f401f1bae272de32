#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a collider of a robot that zones and hazards must not treat as the robot itself, such as a beam or the reach
/// of a kick.
class IgnoreAsPlayerTrigger : public Component
{
};

} // namespace tarnwick
