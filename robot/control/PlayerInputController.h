#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Hands what the player does to the keys of the robot on its object, while it is enabled.
class PlayerInputController : public Component
{
};

} // namespace tarnwick
