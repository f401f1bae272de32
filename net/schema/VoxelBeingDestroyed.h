#pragma once
#include "voxel/Voxel.h"

namespace tarnwick
{

class FireSpreadDefinition;

/// A voxel that has been cut off or burns, and will be gone soon. Times are game time.
struct VoxelBeingDestroyed
{
    CubelithPoint VoxelPoint;
    float TimeToDestroy = 0;
    /// 0 without fire, -1 once it has spread.
    float TimeToSpreadFire = 0;
    float ProbabilityOfSpread = 0;
    float TimeToEmitParticle = 0;
    /// The fire that burns it; none for a plain cut.
    const tarnwick::FireSpreadDefinition* FireSpreadDefinition = nullptr;
};

} // namespace tarnwick
