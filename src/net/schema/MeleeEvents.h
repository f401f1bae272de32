#pragma once
#include "engine/session/Event.h"
#include "net/schema/Vector3ListToken.h"

namespace tarnwick
{

// Events that show blocks, kicks, dashes and falls on the other peers.

/// A blade has hit another blade or a shield. Player 1 is the one who blocked.
class BlockSwordEvent final : public GlobalEvent<BlockSwordEvent, 25, RaisedBy::Server>
{
public:
    Id Player1ID{this, "Player1ID"};
    Id Player2ID{this, "Player2ID"};
    Bool Player1BounceSword{this, "Player1BounceSword"};
    Bool Player2BounceSword{this, "Player2BounceSword"};
    Int Player1BlockDirection{this, "Player1BlockDirection", Sent(3, 0, 5)}; ///< a BlockingDirection
    Int Player2BlockDirection{this, "Player2BlockDirection", Sent(3, 0, 5)};
    Vector VFXPosition{this, "VFXPosition"};
};

/// A shield has stopped a hammer.
class HammerHitShieldEvent final : public GlobalEvent<HammerHitShieldEvent, 46, RaisedBy::Server>
{
public:
    Vector ImpactPosition{this, "ImpactPosition"};
    Id HammerOwnerID{this, "HammerOwnerID"};
};

/// Lines that show the cuts of swords, for debugging. Each point in FromPoints is connected to the point at the same
/// index in ToPoints.
class SwordVisualizationEvent final : public GlobalEvent<SwordVisualizationEvent, 34, RaisedBy::Server>
{
public:
    TokenProperty<Vector3ListToken> FromPoints{this, "FromPoints"};
    TokenProperty<Vector3ListToken> ToPoints{this, "ToPoints"};
};

/// This robot has landed a kick.
class CreateKickVFXEvent final : public EntityEvent<CreateKickVFXEvent, 9>
{
public:
    Vector VFXPosition{this, "VFXPosition"};
};

/// This robot starts a dash.
class DashEvent final : public EntityEvent<DashEvent, 27>
{
public:
    Bool IsShieldBash{this, "IsShieldBash"}; ///< with the shield first
};

/// This robot is knocked down.
class SendFallingEvent final : public EntityEvent<SendFallingEvent, 6>
{
public:
    Vector NewVelocity{this, "NewVelocity"};
};

} // namespace tarnwick
