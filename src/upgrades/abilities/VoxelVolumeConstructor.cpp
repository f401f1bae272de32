/*
 * Empties a volume and puts its voxels back in order of height. HideVolumeAndSetupSpawnData has to
 * run first, because it fills the sorted list that the other methods read. Two indexes advance
 * through that list separately, one for claimed and one for restored voxels.
 */
#include "upgrades/abilities/VoxelVolumeConstructor.h"
#include "voxel/Volume.h"

namespace tarnwick
{

void VoxelVolumeConstructor::HideVolumeAndSetupSpawnData()
{
    Frame& frame = Find<Volume>()->GetCurrentFrame();
    _currentFrame = frame;
    _spawnIndex = 0;
    for (int i = 0; i < static_cast<int>(frame.Voxels.size()); ++i)
    {
        const Voxel& voxel = frame.Voxels[static_cast<size_t>(i)];
        if (!voxel.Active())
            continue;
        const CubelithPoint at = frame.GetVoxelArrayPosition(i);
        const Vector3 place = frame.GetVoxelWorldPosition(at);
        // The local position lets targets follow the body when it is moved later. The height stays
        // as it was here and serves for sorting.
        _originalVoxelsAtPositions.push_back({voxel, Self().PointToLocal(place), place.Y, at});
    }
    std::ranges::stable_sort(_originalVoxelsAtPositions, {}, &VoxelAtPosition::OriginalHeight);
    std::ranges::fill(frame.Voxels.Own(), Voxel());
    frame.UpdateAllChunks();
}

Vector3 VoxelVolumeConstructor::GetUnclaimedSpawnTarget(int numVoxels) const
{
    // With 10 voxels, 8 of them claimed, a request for 5 averages the last 2.
    const int end = std::min(_reservedSpawnIndex + numVoxels, GetNumVoxelsToSpawn());
    if (end <= _reservedSpawnIndex)
        return Position();
    Vector3 sum;
    for (int i = _reservedSpawnIndex; i < end; ++i)
        sum += _originalVoxelsAtPositions[static_cast<size_t>(i)].LocalWorldPosition;
    return Self().PointToWorld(sum * (1 / static_cast<float>(end - _reservedSpawnIndex)));
}

void VoxelVolumeConstructor::SpawnVoxels(int numVoxels)
{
    for (int i = _spawnIndex; i < std::min(_spawnIndex + numVoxels, GetNumVoxelsToSpawn()); ++i)
    {
        const VoxelAtPosition& next = _originalVoxelsAtPositions[static_cast<size_t>(i)];
        _currentFrame->SetVoxelAtArrayPosition(next.ArrayPosition, next.Voxel);
        _currentFrame->SetChunkAtVoxelPositionDirty(next.ArrayPosition);
    }
    // May run past the end, which still counts as finished.
    _spawnIndex += numVoxels;
}

} // namespace tarnwick
