#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Where players are dropped into a level of last bot standing.
class BattleRoyaleSpawnTarget : public Component
{
};

} // namespace tarnwick
