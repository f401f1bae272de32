#pragma once
#include "net/schema/MechBodyPartID.h"
#include "voxel/Volume.h"
#include <map>
#include <optional>

namespace tarnwick
{

/// A body part and all that hangs on it, as they were at one moment: what a repair works towards.
struct MechBodyPartSnapshot
{
    MechBodyPartID ID;
    bool CanBeDamaged = true, CanBeDamagedByEnvironment = true;
    bool DisableHammerPropagation = false, IgnoreColorBurnForGlowingVoxels = false;
    /// None for the root.
    std::optional<MechBodyPartID> ParentID;
    std::vector<int> ConnectionPositionsInParent, ConnectionPositionsInChild;
    std::vector<Voxel> Voxels;
    int XSize = 0, YSize = 0, ZSize = 0;
    Vector3 FrameLocalPosition;
    bool EnableHitbox = false;
    int HitboxLayer = 0;
    CollisionMode MeshColliderSetting = CollisionMode::None;
    bool MeshColliderIsTrigger = false;
    std::shared_ptr<Material> VolumeMaterial;
    Vector3 VolumePivot;
    Vector3 LocalPosition;
    std::vector<MechBodyPartSnapshot> Children;

    std::optional<Voxel> GetVoxelAtArrayPosition(int x, int y, int z) const;
    /// Dying ones are not among them.
    int GetTotalActiveVoxels() const;
    /// The entries are good as long as this tree stays as it is.
    void AddSelfAndChildrenToDictionary(std::map<MechBodyPartID, const MechBodyPartSnapshot*>& dictionary) const;
};

} // namespace tarnwick
