#pragma once
#include "engine/session/Event.h"
#include "net/schema/VoxelPositionsToken.h"

namespace tarnwick
{

// What blades, points and hammers do to body parts. The peer that computes a hit applies it at once; a client's claim
// is checked by the server, which tells it to everybody.

/// The server's word on voxels that a blade cut or a point stabbed out of a body part.
class BodyPartDamageEvent final : public GlobalEvent<BodyPartDamageEvent, 3, RaisedBy::Server>
{
public:
    Int BodyPartType{this, "BodyPartType"};
    Text BodyPartName{this, "BodyPartName"};
    Id OwnerID{this, "OwnerID"}; ///< the robot it belongs to
    /// The voxels that go.
    TokenProperty<tarnwick::VoxelPositionsToken> VoxelPositionsToken{this, "VoxelPositionsToken"};
    Vector ImpactDirection{this, "ImpactDirection", Sent(12, -20, 20, 0.01f)};
    Int AttackID{this, "AttackID"};            ///< of the swing or shot, as its attacker counts
    Id DamageOriginID{this, "DamageOriginID"}; ///< the attacking robot
    Bool KnockBack{this, "KnockBack"};
    Int FireType{this, "FireType", Sent(4, 0, 10)};
    Bool IsCuttingDamage{this, "IsCuttingDamage"}; ///< false for a stab
    Int DamageSourceType{this, "DamageSourceType", Sent(5, 0, 31)};
    Bool OriginatedOnClient{this, "OriginatedOnClient"}; ///< this answers a claim
    Int ClientEventID{this, "ClientEventID"};            ///< the claim's; 0 when the server computed the hit
};

/// A client's claim of a cut that it computed itself.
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
    Int ClientEventID{this, "ClientEventID"}; ///< drawn by the client, who knows the answer by it
};

/// The server's word on a body part that a hammer cracked.
class HammerImpactEvent final : public GlobalEvent<HammerImpactEvent, 10, RaisedBy::Server>
{
public:
    Int BodyPartType{this, "BodyPartType"};
    Text BodyPartName{this, "BodyPartName"};
    Id OwnerID{this, "OwnerID"}; ///< the robot it belongs to
    Vector ImpactDirection{this, "ImpactDirection"};
    Int AttackID{this, "AttackID"};            ///< of the swing or shot, as its attacker counts
    Id DamageOriginID{this, "DamageOriginID"}; ///< the attacking robot
    Int ImpactPointX{this, "ImpactPointX"};    ///< the voxel where the crack starts
    Int ImpactPointY{this, "ImpactPointY"};
    Int ImpactPointZ{this, "ImpactPointZ"};
    Int NumPieces{this, "NumPieces", Sent(5, 0, 20)}; ///< into which it breaks
    Int FireType{this, "FireType", Sent(4, 0, 10)};
    /// Of a hammer that belongs to the level; -1 for robots.
    Int EnvironmentMeleeAreaID{this, "EnvironmentMeleeAreaID"};
    Vector VFXImpactPosition{this, "VFXImpactPosition"}; ///< where such a hammer's effect shows
    Int DamageSourceType{this, "DamageSourceType", Sent(5, 0, 31)};
    Bool OriginatedOnClient{this, "OriginatedOnClient"}; ///< this answers a claim
    Int ClientEventID{this, "ClientEventID"};            ///< the claim's; 0 when the server computed the hit
};

/// A client's claim of a crack that it computed itself.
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
    Int ClientEventID{this, "ClientEventID"}; ///< drawn by the client, who knows the answer by it
};

} // namespace tarnwick
