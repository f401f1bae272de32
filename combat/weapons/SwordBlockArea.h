#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// The volume around a weapon or shield that stops the blades of others.
class SwordBlockArea : public Component
{
};

} // namespace tarnwick
