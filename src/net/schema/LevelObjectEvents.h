#pragma once
#include "engine/session/Event.h"

namespace tarnwick
{

// Events of objects placed in a level. They are identified by their index in the level, and trigger zones by their id.

/// A jump pad has thrown a robot into the air.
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

/// A block has been destroyed.
class DestructibleBlockDestroyedEvent final : public GlobalEvent<DestructibleBlockDestroyedEvent, 61, RaisedBy::Server>
{
public:
    Id MeleeAttackNetworkID{this, "MeleeAttackNetworkID"}; ///< the robot that hit it; not set for other causes
    Vector AttackDirection{this, "AttackDirection"};
    Int UniqueLevelID{this, "UniqueLevelID"};
};

/// A force field has repelled a robot or an arrow.
class ForcefieldRepulsionEvent final : public GlobalEvent<ForcefieldRepulsionEvent, 23, RaisedBy::Server>
{
public:
    Vector VFXPosition{this, "VFXPosition"};
    Vector VFXFacingDirection{this, "VFXFacingDirection"};
    Bool IsRepulsingArrow{this, "IsRepulsingArrow"}; ///< false for a robot
};

/// The shield of this spawn point has pushed a robot away.
class AntiSpawnCampRepulsionEvent final : public EntityEvent<AntiSpawnCampRepulsionEvent, 7>
{
public:
    Vector VFXPosition{this, "VFXPosition"};
    Vector VFXForwardDirection{this, "VFXForwardDirection"}; ///< the direction of the push
};

/// A robot starts to drop bombs.
class BombDropperStartEvent final : public GlobalEvent<BombDropperStartEvent, 50, RaisedBy::Server>
{
public:
    Id OwnerNetworkID{this, "OwnerNetworkID"};
};

/// The time at which a fire trap or an animation started. Clients compute everything else from it.
class FireTrapStartTimeEvent final : public GlobalEvent<FireTrapStartTimeEvent, 21, RaisedBy::Server>
{
public:
    Int UniqueLevelID{this, "UniqueLevelID"};
    Float StartServerTime{this, "StartServerTime"};
};

/// Tells clients whether a section is shown or a door is open.
class LevelObjectStateEvent final : public GlobalEvent<LevelObjectStateEvent, 94, RaisedBy::Server>
{
public:
    Int UniqueLevelID{this, "UniqueLevelID"};
    Bool IsOn{this, "IsOn"};
};

/// Tells clients which sections of the level a robot belongs to. It is only there while one of them is shown. Only the
/// LevelSectionManager needs this event, so it is not among the EventsForAll.
class RobotSectionsEvent final : public GlobalEvent<RobotSectionsEvent, 95, RaisedBy::Server>
{
public:
    Id RobotID{this, "RobotID"};
    Text SectionIDs{this, "SectionIDs"}; ///< separated by commas
};

/// A trigger zone has been activated.
class TriggerActivatedEvent final : public GlobalEvent<TriggerActivatedEvent, 22, RaisedBy::Server>
{
public:
    Text TriggerZoneID{this, "TriggerZoneID"};
};

} // namespace tarnwick
