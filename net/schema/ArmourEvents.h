#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// Armour, kills and deaths.

/// A robot gets armour. A player is named by its id, a mount by its entity.
class ArmorAppliedEvent final : public GlobalEvent<ArmorAppliedEvent, 12, RaisedBy::Server>
{
public:
    Text PlayFabID{this, "PlayFabID"};
    Id NetworkID{this, "NetworkID"};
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

/// A client's claim of such a hit.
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

/// An electric hit takes all of a robot's armour.
class AllArmorDestroyedFromEMPEvent final : public GlobalEvent<AllArmorDestroyedFromEMPEvent, 31, RaisedBy::Server>
{
public:
    Vector ImpactDirection{this, "ImpactDirection"};
    Id ArmorOwnerNetworkID{this, "ArmorOwnerNetworkID"};
    Id MeleeAttackerNetworkID{this, "MeleeAttackerNetworkID"};
    Vector ImpactPosition{this, "ImpactPosition"};
};

/// Somebody killed somebody: a line for everybody's list of kills.
class MultiplayerKillEvent final : public GlobalEvent<MultiplayerKillEvent, 30, RaisedBy::Server>
{
public:
    Text KillerName{this, "KillerName"};
    Text VictimName{this, "VictimName"};
    Int DamageType{this, "DamageType", Sent(6, 0, 63)}; ///< a DamageSourceType
    Bool WasKicked{this, "WasKicked"};                  ///< the victim was down from the killer's kick
    Text VictimPlayFabID{this, "VictimPlayFabID"};
    Text KillerPlayFabID{this, "KillerPlayFabID"};
};

/// An enemy died on a co-op player's screen.
class ClientThinksEnemyDiedEvent final : public GlobalEvent<ClientThinksEnemyDiedEvent, 51, RaisedBy::Client>
{
public:
    Id DeadRobotNetworkID{this, "DeadRobotNetworkID"};
};

} // namespace tarnwick
