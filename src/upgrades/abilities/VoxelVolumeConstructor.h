#pragma once
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

class Frame;

/// Removes all voxels from a volume, and restores them from the lowest to the highest. It is added to the object of the
/// volume.
class VoxelVolumeConstructor : public Component
{
public:
    void HideVolumeAndSetupSpawnData();

    // Code that delivers voxels claims them first.
    int GetNumVoxelsToSpawn() const { return static_cast<int>(_originalVoxelsAtPositions.size()); }
    bool HasUnclaimedVoxels() const { return _reservedSpawnIndex < GetNumVoxelsToSpawn(); }
    bool HasUnspawnedVoxels() const { return _spawnIndex < GetNumVoxelsToSpawn(); }
    /// The centre of the next `numVoxels` unclaimed voxels, at their current position.
    Vector3 GetUnclaimedSpawnTarget(int numVoxels) const;
    void ClaimVoxelsToSpawn(int numVoxels) { _reservedSpawnIndex += numVoxels; }
    /// Restores the lowest missing voxels, regardless of who claimed them.
    void SpawnVoxels(int numVoxels);

private:
    struct VoxelAtPosition
    {
        tarnwick::Voxel Voxel;
        Vector3 LocalWorldPosition;
        float OriginalHeight;
        CubelithPoint ArrayPosition;
    };

    Ref<Frame> _currentFrame;
    std::vector<VoxelAtPosition> _originalVoxelsAtPositions;
    int _spawnIndex = 0, _reservedSpawnIndex = 0;
};

} // namespace tarnwick
