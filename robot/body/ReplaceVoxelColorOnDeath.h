#pragma once
#include "core/foundation/Unfinished.h"
#include "voxel/ReplaceVoxelColor.h"

namespace tarnwick
{

/// Eyes among the voxels of a body part, which flash and go out when its robot dies.
class ReplaceVoxelColorOnDeath : public ReplaceVoxelColor
{
public:
    /// Until it ends the part's material is theirs.
    bool IsPlayingDeathAnimation() const
    {
        NotYet();
        return false;
    }
    /// What is cut off has dead eyes at once.
    void PutOutIn(Volume& /*severedPiece*/) const { NotYet(); }
};

} // namespace tarnwick
