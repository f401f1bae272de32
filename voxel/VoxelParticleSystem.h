#pragma once
#include "engine/render/ParticleSystem.h"
#include "voxel/Batch.h"
#include <functional>

namespace tarnwick
{

/// Turns removed voxels into flying cubes. A scene has one, on the object of the particle system that emits them; a
/// second one destroys itself. While there is none, nothing flies.
class VoxelParticleSystem : public Component
{
public:
    /// About how many of a batch fly; 0 and less mean 100.
    int MaxBatchParticles = 100;
    Ref<ParticleSystem> System;

    static void Describe(TypeOf<VoxelParticleSystem>& type);
    static Found<VoxelParticleSystem> Instance();

    static void SpawnSingle(const Vector3& worldPos, Colour32 voxelColor, float voxelSize, const Vector3& velocity);
    /// `velocityFunction` answers with the speed for a place in the world.
    static void SpawnBatch(const Batch& batch, const std::function<Vector3(const Vector3&)>& velocityFunction);

    void OnStarted() override;
};

} // namespace tarnwick
