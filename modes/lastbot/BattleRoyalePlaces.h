#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

// Marks in the levels of last bot standing.

/// Where a transport robot lets go of a player. A level has one for each at least.
class BattleRoyaleSpawnTarget : public Component
{
};

/// Where the waiting area hangs over a level, and its players are gathered.
class BattleRoyaleTransportBotLocation : public Component
{
public:
    /// From a gathering point to where the robot for it comes from.
    Vector3 SpawnOffsetFromTarget;
    /// The gathering points.
    std::vector<Ref<Object>> TargetLocations;

    static void Describe(TypeOf<BattleRoyaleTransportBotLocation>& type);
};

/// The point of the waiting area that comes to lie on the level's BattleRoyaleTransportBotLocation.
class BattleRoyaleWaitingRoomTransportBotAnchor : public Component
{
public:
    void OnCreated() override;

private:
    void alignWaitingArea();
};

/// Transport robots fly by here when a wall is in their way.
class BattleRoyaleTransportBotPathfindingHint : public Component
{
public:
    void OnFrame() override;
};

} // namespace tarnwick
