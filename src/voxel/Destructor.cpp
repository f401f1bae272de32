/*
 * Hides active voxels inside the growing sphere and gathers them in a batch, which can then be
 * spawned as particles that head for the centre.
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
    frame.Voxels.Own(); // the grid refers to them while they change
    const VoxelGrid grid = frame.Grid();
    for (int x = 0; x < grid.Size.X; ++x)
        for (int y = 0; y < grid.Size.Y; ++y)
            for (int z = 0; z < grid.Size.Z; ++z)
            {
                // This copy is taken before the state changes, so the batch keeps the active
                // state.
                const Voxel voxel = grid.At(x, y, z);
                const Vector3 place = frame.GetVoxelWorldPosition(x, y, z);
                if (!voxel.Active() || !IsInside(place))
                    continue;
                batch.Voxels.push_back(
                    {{voxel.State, voxel.Value, CubelithVolume->Tinted(voxel.Color)}, {x, y, z}, place});
                // Hidden rather than Inactive, so that Frame::Rebuild can bring the voxel back.
                frame.SetVoxelStateAtArrayPosition(x, y, z, VoxelState::Hidden);
            }
    // With the centre at 0, a voxel at (3, 0, 0) gets (-3, 0, 0) minus a random offset.
    if (CreateParticles)
        VoxelParticleSystem::SpawnBatch(batch, [&](const Vector3& from)
                                        { return Position() - (from + Chance().InUnitSphere()); });
}

} // namespace tarnwick
