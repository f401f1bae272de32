#pragma once
#include "engine/render/ParticleSystem.h"
#include "voxel/Batch.h"
#include <functional>

namespace tarnwick
{

/// Turns removed voxels into flying cubes. A scene has one, on the object of the particle system that emits the cubes;
/// a second one destroys itself. Without one, no cubes fly.
class VoxelParticleSystem : public Component
{
public:
    /// Approximate number of particles per batch. 0 or less means 100.
    int MaxBatchParticles = 100;
    Ref<ParticleSystem> System;

    static void Describe(TypeOf<VoxelParticleSystem>& type);
    static Found<VoxelParticleSystem> Instance();

    static void SpawnSingle(const Vector3& worldPos, Colour32 voxelColor, float voxelSize, const Vector3& velocity);
    /// `velocityFunction` returns the velocity for a world position.
    static void SpawnBatch(const Batch& batch, const std::function<Vector3(const Vector3&)>& velocityFunction);

    void OnStarted() override;
};

} // namespace tarnwick
