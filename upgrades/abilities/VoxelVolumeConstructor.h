#pragma once
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

class Frame;

/// Takes all voxels out of a volume, and brings them back from the lowest to the highest. It is added to the object of
/// the volume.
class VoxelVolumeConstructor : public Component
{
public:
    void HideVolumeAndSetupSpawnData();

    // Those who bring voxels claim them first.
    int GetNumVoxelsToSpawn() const { return static_cast<int>(_originalVoxelsAtPositions.size()); }
    bool HasUnclaimedVoxels() const { return _reservedSpawnIndex < GetNumVoxelsToSpawn(); }
    bool HasUnspawnedVoxels() const { return _spawnIndex < GetNumVoxelsToSpawn(); }
    /// The middle of the next so many, where they are by now.
    Vector3 GetUnclaimedSpawnTarget(int numVoxels) const;
    void ClaimVoxelsToSpawn(int numVoxels) { _reservedSpawnIndex += numVoxels; }
    /// Always the lowest ones, whoever claimed them.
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
