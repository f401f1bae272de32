#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// Armour, kills and deaths.

/// A robot gets armour. Players are identified by PlayFabID, mounts by NetworkID.
class ArmorAppliedEvent final : public GlobalEvent<ArmorAppliedEvent, 12, RaisedBy::Server>
{
public:
    Text PlayFabID{this, "PlayFabID"};
    Id NetworkID{this, "NetworkID"};
};

/// A robot welds armour onto a friend, on all parts of one type that have none.
class ArmorWeldedEvent final : public GlobalEvent<ArmorWeldedEvent, 92, RaisedBy::Server>
{
public:
    Id WearerNetworkID{this, "WearerNetworkID"};
    Int BodyPartType{this, "BodyPartType"};
    Id WelderNetworkID{this, "WelderNetworkID"};
};

/// A piece of armour is knocked off.
class DestroyArmorPieceEvent final : public GlobalEvent<DestroyArmorPieceEvent, 13, RaisedBy::Server>
{
public:
    Vector ImpactDirection{this, "ImpactDirection"};
    Id ArmorOwnerNetworkID{this, "ArmorOwnerNetworkID"};
    Text BodyPartName{this, "BodyPartName"};
    Int BodyPartType{this, "BodyPartType"};
    Id MeleeAttackerNetworkID{this, "MeleeAttackerNetworkID"};
};

/// A client reports that it knocked off a piece of armour.
class DestroyArmorPieceClientEvent final : public GlobalEvent<DestroyArmorPieceClientEvent, 38, RaisedBy::Client>
{
public:
    Vector ImpactDirection{this, "ImpactDirection"};
    Id ArmorOwnerNetworkID{this, "ArmorOwnerNetworkID"};
    Text BodyPartName{this, "BodyPartName"};
    Int BodyPartType{this, "BodyPartType"};
    Id MeleeAttackerNetworkID{this, "MeleeAttackerNetworkID"};
    Bool SendFallingFromHammer{this, "SendFallingFromHammer"}; ///< the blow also knocks the wearer down
};

/// An EMP hit destroys all of a robot's armour.
class AllArmorDestroyedFromEMPEvent final : public GlobalEvent<AllArmorDestroyedFromEMPEvent, 31, RaisedBy::Server>
{
public:
    Vector ImpactDirection{this, "ImpactDirection"};
    Id ArmorOwnerNetworkID{this, "ArmorOwnerNetworkID"};
    Id MeleeAttackerNetworkID{this, "MeleeAttackerNetworkID"};
    Vector ImpactPosition{this, "ImpactPosition"};
};

/// A kill, to be added to each player's list of kills.
class MultiplayerKillEvent final : public GlobalEvent<MultiplayerKillEvent, 30, RaisedBy::Server>
{
public:
    Text KillerName{this, "KillerName"};
    Text VictimName{this, "VictimName"};
    Int DamageType{this, "DamageType", Sent(6, 0, 63)}; ///< a DamageSourceType
    Bool WasKicked{this, "WasKicked"};                  ///< the killer had kicked the victim to the ground
    Text VictimPlayFabID{this, "VictimPlayFabID"};
    Text KillerPlayFabID{this, "KillerPlayFabID"};
};

/// A client reports that an enemy of a co-op run or the player's own robot has died in its copy of the game.
class ClientThinksEnemyDiedEvent final : public GlobalEvent<ClientThinksEnemyDiedEvent, 51, RaisedBy::Client>
{
public:
    Id DeadRobotNetworkID{this, "DeadRobotNetworkID"};
};

} // namespace tarnwick
