#pragma once
#include "net/schema/MechBodyPartID.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

class Robot;

/// What robots and their parts tell the manager that carries the player's wounds to the next level; it chooses what it
/// remembers. Ask through Neighbour<BodyDamageKeeper>(); while there is none, wounds are forgotten.
class BodyDamageKeeper
{
public:
    virtual ~BodyDamageKeeper() = default;
    virtual void AddDamagePointToPlayerData(Robot& /*damagedCharacter*/, const MechBodyPartID&, const CubelithPoint&) {}
    virtual void AddPartDetachment(Robot& /*damagedCharacter*/, const MechBodyPartID&) {}
    virtual void AddPartDamaged(Robot& /*damagedCharacter*/, const MechBodyPartID&) {}
    /// Gives the newly built robot of the player its old wounds.
    virtual void ApplyDamageTo(Robot& /*mainPlayer*/) {}
    /// The player's mind has moved there.
    virtual void CopyDamageFromEnemyToPlayerData(Robot& /*enemy*/) {}
    /// It has died.
    virtual void ClearEnemyDamageData(Robot& /*enemy*/) {}
};

} // namespace tarnwick
