#pragma once
#include "engine/world/Component.h"
#include "twitch/TwitchSpawnRequestData.h"
#include "ui/match/EnemyNameTag.h"

namespace tarnwick
{

/// On a robot that was sent into the arena, and on its rider: the request that it came from.
class TwitchSpawnRequestReference : public Component
{
public:
    TwitchSpawnRequest Request;
    /// Set on the robot with the viewer's name: the rider, if there is one.
    std::optional<EnemyNameTagConfig> NameTag;
};

} // namespace tarnwick
