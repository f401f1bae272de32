#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks where a level of a match gets a spawn station.
class MultiplayerSpawnPointInstantiator : public Component
{
public:
    Ref<Object> SpawnLocation;
};

} // namespace tarnwick
