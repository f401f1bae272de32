#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

// Markers in the levels of Last Bot Standing.

/// Where a transport robot drops a player. A level needs at least one per player.
class BattleRoyaleSpawnTarget : public Component
{
};

/// Where the waiting area is placed above a level, and where its players gather.
class BattleRoyaleTransportBotLocation : public Component
{
public:
    /// The offset from a gathering point to the start of its transport robot.
    Vector3 SpawnOffsetFromTarget;
    /// The gathering points.
    std::vector<Ref<Object>> TargetLocations;

    static void Describe(TypeOf<BattleRoyaleTransportBotLocation>& type);
};

/// The point of the waiting area that is aligned with the level's BattleRoyaleTransportBotLocation.
class BattleRoyaleWaitingRoomTransportBotAnchor : public Component
{
public:
    void OnCreated() override;

private:
    void alignWaitingArea();
};

/// Transport robots fly via this point if a wall is in their way.
class BattleRoyaleTransportBotPathfindingHint : public Component
{
public:
    void OnFrame() override;
};

} // namespace tarnwick
