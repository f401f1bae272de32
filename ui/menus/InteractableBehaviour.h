#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// A panel that rests while the pause menu is open.
class InteractableBehaviour : public Component
{
};

} // namespace tarnwick
