#pragma once
#include "voxel/Voxel.h"

namespace tarnwick
{

class FireSpreadDefinition;

/// A voxel that has been cut off or is burning, and will soon be removed. All times are in game time.
struct VoxelBeingDestroyed
{
    CubelithPoint VoxelPoint;
    float TimeToDestroy = 0;
    /// 0 if it is not burning, -1 after the fire has spread.
    float TimeToSpreadFire = 0;
    float ProbabilityOfSpread = 0;
    float TimeToEmitParticle = 0;
    /// The fire that burns it. Null if it was only cut off.
    const tarnwick::FireSpreadDefinition* FireSpreadDefinition = nullptr;
};

} // namespace tarnwick
