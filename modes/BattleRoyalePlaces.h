#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

// What a level of last bot standing needs besides the places where players are dropped.

/// Where the players' lifts wait in the waiting room.
class BattleRoyaleTransportBotLocation : public Component
{
};

/// Where stations with upgrades may fall.
class UpgradeDropRobotStationSpawner : public Component
{
};

/// Where the last fight may be.
class BattleRoyaleFinalZoneSpawner : public Component
{
};

} // namespace tarnwick
