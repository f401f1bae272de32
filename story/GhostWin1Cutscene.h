#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// The ghost welcomes the first human who got away.
class GhostWin1Cutscene : public Component
{
};

} // namespace tarnwick
