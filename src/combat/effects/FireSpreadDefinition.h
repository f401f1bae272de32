#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/effects/FireType.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// How one kind of fire spreads through voxels.
class FireSpreadDefinition
{
public:
    tarnwick::FireType FireType = tarnwick::FireType::None;
    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
    /// Chance that a voxel catches fire when it is hit directly.
    float StartSpreadProbability = 0;
    /// The chance drops by this much with each further voxel, but never below the minimum.
    float SpreadProbabilityDropOff = 0;
    float MinSpreadProbability = 0;
    /// Seconds until a burning voxel tries to ignite its neighbours.
    float WaitBetweenSpreads = 0;
    /// Seconds until a burning voxel is gone. If this is 0 or less, it takes as long as for a cut voxel.
    float WaitBeforeDestroy = -1;
    /// How many voxels catch fire on each piece that a hammer breaks off.
    int ImpactVoxelCount = 1;

    static void Describe(TypeOf<FireSpreadDefinition>& type);
};

} // namespace tarnwick
