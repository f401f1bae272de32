/*
 * Takes the voxels out of the volume's current frame at the start, then puts back those inside the
 * growing sphere at each step.
 */
#include "voxel/Constructor.h"

namespace tarnwick
{

void Constructor::Describe(TypeOf<Constructor>& type) { type.Base<GrowingSphere>(); }

void Constructor::OnStarted()
{
    if (!CubelithVolume)
        return;
    Frame& frame = CubelithVolume->GetCurrentFrame();
    // The same number of blank voxels takes their place, so array indexes stay valid.
    _originalVoxels = std::exchange(frame.Voxels.Own(), std::vector<Voxel>(frame.Voxels.size()));
    frame.UpdateAllChunks();
    GrowingSphere::OnStarted();
}

void Constructor::Construct()
{
    Frame& frame = CubelithVolume->GetCurrentFrame();
    for (int i = 0; i < static_cast<int>(std::min(_originalVoxels.size(), frame.Voxels.size())); ++i)
    {
        const CubelithPoint at = frame.GetVoxelArrayPosition(i);
        const Voxel& original = _originalVoxels[static_cast<size_t>(i)];
        // Voxels restored by earlier steps are skipped.
        if (!frame.Voxels[static_cast<size_t>(i)].Active() && original.Active() &&
            IsInside(frame.GetVoxelWorldPosition(at)))
            frame.SetVoxelAtArrayPosition(at, original);
    }
}

} // namespace tarnwick
