#pragma once
#include "net/schema/MechBodyPartID.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

class Robot;

/// What bodies tell the manager that carries the player's wounds to the next level; it chooses what it remembers. Ask
/// through Neighbour<BodyDamageKeeper>(); while there is none, wounds are forgotten.
class BodyDamageKeeper
{
public:
    virtual ~BodyDamageKeeper() = default;
    virtual void AddDamagePointToPlayerData(Robot& /*damagedCharacter*/, const MechBodyPartID&, const CubelithPoint&) {}
    /// The saved wounds of the player's robot.
    virtual void ApplyDamageTo(Robot& /*character*/) {}
    virtual void AddPartDetachment(Robot& /*damagedCharacter*/, const MechBodyPartID&) {}
};

} // namespace tarnwick
