#pragma once
#include "engine/world/Component.h"
#include "twitch/TwitchSpawnRequestData.h"

namespace tarnwick
{

/// On a robot that was sent into the arena, and on its rider: by whom, and how.
class TwitchSpawnRequestReference : public Component
{
public:
    TwitchSpawnRequest Request;
};

} // namespace tarnwick
