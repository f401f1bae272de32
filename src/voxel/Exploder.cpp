/*
 * Goes through the volumes in the world, skips those ruled out by root object or distance, and
 * spawns the batch returned by Volume::Explode as particles flying outwards.
 */
#include "voxel/Exploder.h"
#include "engine/world/App.h"
#include "voxel/VoxelParticleSystem.h"

namespace tarnwick
{

void Exploder::Describe(TypeOf<Exploder>& type)
{
    type.Field("Tag", &Exploder::Tag);
    type.Field("ExplosionRadius", &Exploder::ExplosionRadius);
    type.Field("ParticleVelocity", &Exploder::ParticleVelocity);
    type.Field("ExplodeTarget", &Exploder::ExplodeTarget);
    type.Field("ValueFilterOperation", &Exploder::ValueFilterOperation);
    type.Field("ValueFilter", &Exploder::ValueFilter);
    // The cast picks the overload without arguments.
    type.Method("Explode", static_cast<void (Exploder::*)()>(&Exploder::Explode));
}

void Exploder::Explode(const Vector3& additionalVelocity)
{
    const Vector3 centre = Position();
    Object& root = Self().Root();
    for (Volume* volume : App::Current().World.All<Volume>())
    {
        const bool isOwn = &volume->Self().Root() == &root;
        // All matches neither value, so it skips nothing.
        if (ExplodeTarget == (isOwn ? ExplodeTargets::AllButSelf : ExplodeTargets::SelfOnly))
            continue;
        const bool isNear =
            volume->Hitbox && Distance(volume->Hitbox->Box().ClosestPoint(centre), centre) <= ExplosionRadius;
        // A volume without a hitbox still counts if the centre falls on one of its voxels, active
        // or not.
        if (!isNear && !volume->GetVoxelAtWorldPosition(centre))
            continue;
        const Batch batch = volume->Explode(centre, ExplosionRadius, ValueFilter, ValueFilterOperation);
        VoxelParticleSystem::SpawnBatch(batch,
                                        [&](const Vector3& from)
                                        {
                                            // The speed grows with distance: with ParticleVelocity
                                            // 2 the factor is 1 to 3, so a voxel 2 units away gets
                                            // about 2 to 6.
                                            return (from + Chance().InUnitSphere() - centre) *
                                                       Chance().Float(ParticleVelocity - 1, ParticleVelocity + 1) +
                                                   additionalVelocity;
                                        });
    }
}

} // namespace tarnwick
