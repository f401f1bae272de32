#pragma once
#include "net/schema/MechBodyPartID.h"
#include "voxel/Volume.h"
#include <map>
#include <optional>

namespace tarnwick
{

/// The state of a body part, and of everything attached to it, at one moment. Repairs restore this state.
struct MechBodyPartSnapshot
{
    MechBodyPartID ID;
    bool CanBeDamaged = true, CanBeDamagedByEnvironment = true;
    bool DisableHammerPropagation = false, IgnoreColorBurnForGlowingVoxels = false;
    /// Empty for the root.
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
    /// Does not count dying voxels.
    int GetTotalActiveVoxels() const;
    /// The pointers are valid as long as this tree does not change.
    void AddSelfAndChildrenToDictionary(std::map<MechBodyPartID, const MechBodyPartSnapshot*>& dictionary) const;
};

} // namespace tarnwick
