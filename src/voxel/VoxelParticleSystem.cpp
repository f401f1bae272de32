/*
 * Emits cubes for removed voxels through a single registered instance. The instance registers
 * itself in OnStarted, in state kept by the App; the static spawn functions look it up on each
 * call and do nothing if there is none.
 */
#include "voxel/VoxelParticleSystem.h"
#include "engine/world/App.h"
#include "voxel/Volume.h"

namespace tarnwick
{

namespace
{
struct TheSystem
{
    Ref<VoxelParticleSystem> Instance;
};
} // namespace

void VoxelParticleSystem::Describe(TypeOf<VoxelParticleSystem>& type)
{
    type.Field("MaxBatchParticles", &VoxelParticleSystem::MaxBatchParticles);
    type.StartStage(0); // before anything throws voxels
}

Found<VoxelParticleSystem> VoxelParticleSystem::Instance() { return App::Current().Kept<TheSystem>().Instance.Get(); }

void VoxelParticleSystem::OnStarted()
{
    // Leaves before the registration below, so a duplicate doesn't replace the first instance.
    if (Instance())
        return Self().Destroy();
    App::Current().Kept<TheSystem>().Instance = this;
    System = Find<ParticleSystem>();
}

void VoxelParticleSystem::SpawnSingle(const Vector3& worldPos, Colour32 voxelColor, float voxelSize,
                                      const Vector3& velocity)
{
    if (VoxelParticleSystem* instance = Instance())
        instance->System->Emit({.Position = worldPos, .Velocity = velocity, .Size = voxelSize, .Colour = voxelColor});
}

void VoxelParticleSystem::SpawnBatch(const Batch& batch, const std::function<Vector3(const Vector3&)>& velocityFunction)
{
    VoxelParticleSystem* instance = Instance();
    if (!instance || batch.Voxels.empty())
        return;
    const size_t target = instance->MaxBatchParticles > 0 ? static_cast<size_t>(instance->MaxBatchParticles) : 100;
    // With a target of 100, 250 voxels give a step of 2 and 125 particles, while 199 voxels give a
    // step of 1 and 199 particles. The minimum of 1 keeps the loop moving for small batches.
    const size_t step = std::max<size_t>(batch.Voxels.size() / target, 1);
    // A mirrored object has a negative scale, but a cube needs a positive size.
    const float size = batch.VoxelObject->VoxelSize * std::abs(batch.VoxelObject->Self().WorldScale().X);
    for (size_t i = 0; i < batch.Voxels.size(); i += step)
    {
        const BatchVoxel& voxel = batch.Voxels[i];
        SpawnSingle(voxel.WorldPosition, voxel.Voxel.Color, size, velocityFunction(voxel.WorldPosition));
    }
}

} // namespace tarnwick
