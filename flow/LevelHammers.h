#pragma once
#include "engine/base/Vector.h"

namespace tarnwick
{

class BaseBodyPart;

/// What bodies ask of the level manager about the hammers that stand in the level. Ask through
/// Neighbour<LevelHammers>(); without a level there are none.
class LevelHammers
{
public:
    virtual ~LevelHammers() = default;
    /// Sound and effect of the hammer with that index in the level, once for each attack and robot.
    virtual void PlayImpact(int /*environmentMeleeAreaID*/, int /*attackID*/, BaseBodyPart& /*bodyPartHit*/,
                            const Vector3& /*vfxPosition*/)
    {
    }
};

} // namespace tarnwick
