#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// What placed objects do. They are named by the index of their object in the level, trigger zones by their id.

/// A jump pad threw a robot.
class JumpPadEvent final : public GlobalEvent<JumpPadEvent, 19, RaisedBy::Server>
{
public:
    Id PlayerID{this, "PlayerID"};
    Vector VFXPosition{this, "VFXPosition"};
    Vector VFXEulerAngles{this, "VFXEulerAngles"};
    Vector NewPlayerVelocity{this, "NewPlayerVelocity"};
    Bool IsVFXForward{this, "IsVFXForward"};
    Int JumpPadUniqueIndex{this, "JumpPadUniqueIndex"};
};

/// A block broke.
class DestructibleBlockDestroyedEvent final : public GlobalEvent<DestructibleBlockDestroyedEvent, 61, RaisedBy::Server>
{
public:
    Id MeleeAttackNetworkID{this, "MeleeAttackNetworkID"}; ///< the robot whose hit did it; none for anything else
    Vector AttackDirection{this, "AttackDirection"};
    Int UniqueLevelID{this, "UniqueLevelID"};
};

/// A force field threw back a robot or an arrow.
class ForcefieldRepulsionEvent final : public GlobalEvent<ForcefieldRepulsionEvent, 23, RaisedBy::Server>
{
public:
    Vector VFXPosition{this, "VFXPosition"};
    Vector VFXFacingDirection{this, "VFXFacingDirection"};
    Bool IsRepulsingArrow{this, "IsRepulsingArrow"}; ///< false for a robot
};

/// This spawn point's shield pushed somebody away.
class AntiSpawnCampRepulsionEvent final : public EntityEvent<AntiSpawnCampRepulsionEvent, 7>
{
public:
    Vector VFXPosition{this, "VFXPosition"};
    Vector VFXForwardDirection{this, "VFXForwardDirection"}; ///< of the push
};

/// A robot begins to drop bombs.
class BombDropperStartEvent final : public GlobalEvent<BombDropperStartEvent, 50, RaisedBy::Server>
{
public:
    Id OwnerNetworkID{this, "OwnerNetworkID"};
};

/// When a fire trap began. All its jets follow from that.
class FireTrapStartTimeEvent final : public GlobalEvent<FireTrapStartTimeEvent, 21, RaisedBy::Server>
{
public:
    Int UniqueLevelID{this, "UniqueLevelID"};
    Float StartServerTime{this, "StartServerTime"};
};

/// A trigger zone fired.
class TriggerActivatedEvent final : public GlobalEvent<TriggerActivatedEvent, 22, RaisedBy::Server>
{
public:
    Text TriggerZoneID{this, "TriggerZoneID"};
};

} // namespace tarnwick
