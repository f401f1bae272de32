#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a robot that others can ride.
class RidableCharacter : public Component
{
};

} // namespace tarnwick
