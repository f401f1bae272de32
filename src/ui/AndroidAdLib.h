#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks the bridge to the phone's ads. There is one per program, and it survives scene loads.
class AndroidAdLib : public Component
{
};

} // namespace tarnwick
