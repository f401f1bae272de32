#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/base/Vector.h"

namespace tarnwick
{

class MechBodyPart;
class Robot;

/// What bodies and sounds ask before they do something dear. Ask through Neighbour<DestructionBudget>(); while there is
/// nobody who counts, nothing is saved.
class DestructionBudget
{
public:
    virtual ~DestructionBudget() = default;
    /// Seconds; -1 for none. The owner may be none.
    virtual float GetMinWaitBetweenChunkUpdatesWhileOnFire(int /*volumeSize*/, Robot* /*owner*/) const { return -1; }
    /// Whether what comes off falls to the ground, or is simply gone.
    virtual bool ShouldCreateGarbageFromVoxelDestruction(MechBodyPart* /*bodyPart*/, Robot* /*damageOrigin*/,
                                                         DamageSourceType) const
    {
        return true;
    }
    virtual bool ShouldSetFireToGarbageFromWeaponImpact(MechBodyPart* /*bodyPart*/, Robot* /*damageOrigin*/,
                                                        DamageSourceType) const
    {
        return true;
    }
    /// From what the player looks at.
    virtual float GetDistanceToCameraFocus(const Vector3& position) const { return position.Length(); }
};

} // namespace tarnwick
