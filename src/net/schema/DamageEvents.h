#pragma once
#include "engine/session/Event.h"
#include "net/schema/VoxelPositionsToken.h"

namespace tarnwick
{

// Damage to body parts by blades, points and hammers. The peer that computes a hit applies it immediately. If that is a
// client, it sends a claim. The server checks the claim and informs all peers.

/// Tells all peers which voxels a blade has cut, or a point has stabbed, out of a body part.
class BodyPartDamageEvent final : public GlobalEvent<BodyPartDamageEvent, 3, RaisedBy::Server>
{
public:
    Int BodyPartType{this, "BodyPartType"};
    Text BodyPartName{this, "BodyPartName"};
    Id OwnerID{this, "OwnerID"}; ///< the robot that the body part belongs to
    /// The removed voxels.
    TokenProperty<tarnwick::VoxelPositionsToken> VoxelPositionsToken{this, "VoxelPositionsToken"};
    Vector ImpactDirection{this, "ImpactDirection", Sent(12, -20, 20, 0.01f)};
    Int AttackID{this, "AttackID"};            ///< the attacker's number for this swing or shot
    Id DamageOriginID{this, "DamageOriginID"}; ///< the attacking robot
    Bool KnockBack{this, "KnockBack"};
    Int FireType{this, "FireType", Sent(4, 0, 10)};
    Bool IsCuttingDamage{this, "IsCuttingDamage"}; ///< false for a stab
    Int DamageSourceType{this, "DamageSourceType", Sent(5, 0, 31)};
    Bool OriginatedOnClient{this, "OriginatedOnClient"}; ///< true if this is the answer to a claim
    Int ClientEventID{this, "ClientEventID"};            ///< the claim's id; 0 if the server computed the hit
};

/// A client's claim that it has cut or stabbed a body part.
class BodyPartDamageClientEvent final : public GlobalEvent<BodyPartDamageClientEvent, 37, RaisedBy::Client>
{
public:
    Int BodyPartType{this, "BodyPartType"};
    Text BodyPartName{this, "BodyPartName"};
    Id OwnerID{this, "OwnerID"};
    TokenProperty<tarnwick::VoxelPositionsToken> VoxelPositionsToken{this, "VoxelPositionsToken"};
    Vector ImpactDirection{this, "ImpactDirection", Sent(12, -20, 20, 0.01f)};
    Int AttackID{this, "AttackID"};
    Id DamageOriginID{this, "DamageOriginID"};
    Bool KnockBack{this, "KnockBack"};
    Int FireType{this, "FireType", Sent(4, 0, 10)};
    Bool IsCuttingDamage{this, "IsCuttingDamage"};
    Int DamageSourceType{this, "DamageSourceType", Sent(5, 0, 31)};
    Int ClientEventID{this, "ClientEventID"}; ///< chosen by the client, to recognise the answer
};

/// Tells a player who has just joined which voxels a body part has already lost.
class EarlierDamageEvent final : public GlobalEvent<EarlierDamageEvent, 93, RaisedBy::Server>
{
public:
    Int BodyPartType{this, "BodyPartType"};
    Text BodyPartName{this, "BodyPartName"};
    Id OwnerID{this, "OwnerID"}; ///< the robot that the body part belongs to
    TokenProperty<tarnwick::VoxelPositionsToken> VoxelPositionsToken{this, "VoxelPositionsToken"};
};

/// Tells all peers that a hammer has cracked a body part.
class HammerImpactEvent final : public GlobalEvent<HammerImpactEvent, 10, RaisedBy::Server>
{
public:
    Int BodyPartType{this, "BodyPartType"};
    Text BodyPartName{this, "BodyPartName"};
    Id OwnerID{this, "OwnerID"}; ///< the robot that the body part belongs to
    Vector ImpactDirection{this, "ImpactDirection"};
    Int AttackID{this, "AttackID"};            ///< the attacker's number for this swing or shot
    Id DamageOriginID{this, "DamageOriginID"}; ///< the attacking robot
    Int ImpactPointX{this, "ImpactPointX"};    ///< the voxel where the crack starts
    Int ImpactPointY{this, "ImpactPointY"};
    Int ImpactPointZ{this, "ImpactPointZ"};
    Int NumPieces{this, "NumPieces", Sent(5, 0, 20)}; ///< the number of pieces that the body part breaks into
    Int FireType{this, "FireType", Sent(4, 0, 10)};
    /// Identifies a hammer that belongs to the level; -1 for a robot's hammer.
    Int EnvironmentMeleeAreaID{this, "EnvironmentMeleeAreaID"};
    Vector VFXImpactPosition{this, "VFXImpactPosition"}; ///< the position of the effect for a level's hammer
    Int DamageSourceType{this, "DamageSourceType", Sent(5, 0, 31)};
    Bool OriginatedOnClient{this, "OriginatedOnClient"}; ///< true if this is the answer to a claim
    Int ClientEventID{this, "ClientEventID"};            ///< the claim's id; 0 if the server computed the hit
};

/// A client's claim that its hammer has cracked a body part.
class HammerImpactClientEvent final : public GlobalEvent<HammerImpactClientEvent, 39, RaisedBy::Client>
{
public:
    Int BodyPartType{this, "BodyPartType"};
    Text BodyPartName{this, "BodyPartName"};
    Id OwnerID{this, "OwnerID"};
    Vector ImpactDirection{this, "ImpactDirection"};
    Int AttackID{this, "AttackID"};
    Id DamageOriginID{this, "DamageOriginID"};
    Int ImpactPointX{this, "ImpactPointX"};
    Int ImpactPointY{this, "ImpactPointY"};
    Int ImpactPointZ{this, "ImpactPointZ"};
    Int NumPieces{this, "NumPieces", Sent(5, 0, 20)};
    Int FireType{this, "FireType", Sent(4, 0, 10)};
    Int EnvironmentMeleeAreaID{this, "EnvironmentMeleeAreaID"};
    Vector VFXImpactPosition{this, "VFXImpactPosition"};
    Int DamageSourceType{this, "DamageSourceType", Sent(5, 0, 31)};
    Int ClientEventID{this, "ClientEventID"}; ///< chosen by the client, to recognise the answer
};

} // namespace tarnwick
