#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/effects/FireType.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// How a kind of fire eats through voxels.
class FireSpreadDefinition
{
public:
    tarnwick::FireType FireType = tarnwick::FireType::None;
    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
    /// The chance of a voxel that is hit directly.
    float StartSpreadProbability = 0;
    /// So much less with each voxel further on, but never below the minimum.
    float SpreadProbabilityDropOff = 0;
    float MinSpreadProbability = 0;
    /// Seconds until a burning voxel tries its neighbours.
    float WaitBetweenSpreads = 0;
    /// Seconds until it is gone; 0 and less mean those of a cut.
    float WaitBeforeDestroy = -1;
    /// So many voxels of each piece that a hammer breaks off start to burn.
    int ImpactVoxelCount = 1;

    static void Describe(TypeOf<FireSpreadDefinition>& type);
};

} // namespace tarnwick
