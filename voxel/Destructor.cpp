/*
 * Hides the active voxels inside the sphere and gathers them in a batch, which is thrown as
 * particles when CreateParticles is set.
 */
#include "voxel/Destructor.h"
#include "engine/world/App.h"
#include "voxel/VoxelParticleSystem.h"

namespace tarnwick
{

void Destructor::Describe(TypeOf<Destructor>& type)
{
    type.Base<GrowingSphere>();
    type.Field("CreateParticles", &Destructor::CreateParticles);
}

void Destructor::Destruct()
{
    Batch batch{CubelithVolume, {}};
    Frame& frame = CubelithVolume->GetCurrentFrame();
    for (int i = 0; i < static_cast<int>(frame.Voxels.size()); ++i)
    {
        const CubelithPoint at = frame.GetVoxelArrayPosition(i);
        const Vector3 place = frame.GetVoxelWorldPosition(at);
        Voxel& voxel = frame.Voxels[static_cast<size_t>(i)];
        if (!voxel.Active() || !IsInside(place))
            continue;
        // Copied before the voxel is hidden, so that the batch keeps its old state.
        batch.Voxels.push_back({{voxel.State, voxel.Value, CubelithVolume->Tinted(voxel.Color)}, at, place});
        voxel.State = VoxelState::Hidden;
        // The voxel was written past the frame's setters, so its chunk must be queued here.
        frame.SetChunkAtVoxelPositionDirty(at);
    }
    // From the voxel, shifted by up to one unit, to the middle: along one axis, 3 shifted by 0.5
    // with the middle at 0 gives -3.5.
    if (CreateParticles)
        VoxelParticleSystem::SpawnBatch(batch, [&](const Vector3& from)
                                        { return Position() - (from + Chance().InUnitSphere()); });
}

} // namespace tarnwick
