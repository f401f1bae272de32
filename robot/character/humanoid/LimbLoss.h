#pragma once
#include "core/foundation/Unfinished.h"
#include "net/schema/MechBodyPartID.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class MechBodyPart;

/// How it fights on with what it has left, and which wounds kill it.
class LimbLoss : public Faculty
{
public:
    using Faculty::Faculty;

    void OnModelCreated();
    /// It cannot use that part any more, nor what the part holds.
    void SetBodyPartDamaged(MechBodyPartType) { NotYet(); }
    float GetMoveSpeedMultiplier() const
    {
        NotYet();
        return 1;
    }
    /// May be none.
    const MechBodyPart* FindHead() const;

private:
    /// Voxels of the head that it cannot live without.
    std::vector<int> _headArrayPositionsForLethalDamage;
};

} // namespace tarnwick
