// Records the state of a part, and restores it voxel by voxel.
#include "robot/body/MechBodyPart.h"
#include "robot/body/MechBodyPartSnapshot.h"
#include "robot/character/Character.h"

namespace tarnwick
{

// The bounds come from the sizes recorded in the snapshot, not from the live frame. A caller may
// therefore ask with positions of a frame of another size: whatever lies outside gives an empty
// optional.
std::optional<Voxel> MechBodyPartSnapshot::GetVoxelAtArrayPosition(int x, int y, int z) const
{
    const VoxelGrid grid{Voxels.data(), {XSize, YSize, ZSize}};
    return grid.Contains(x, y, z) ? std::optional(grid.At(x, y, z)) : std::nullopt;
}

// Counts the voxels that pass IsLive. SetEverythingButVoxelsFromSnapshot uses the result as the
// number of voxels still to be restored.
int MechBodyPartSnapshot::GetTotalActiveVoxels() const
{
    return static_cast<int>(std::ranges::count_if(Voxels, IsLive));
}

// The map receives pointers into this tree of snapshots, so it is valid only while the tree lives
// and no Children list changes. If an ID occurs twice, the entry written last wins.
void MechBodyPartSnapshot::AddSelfAndChildrenToDictionary(
    std::map<MechBodyPartID, const MechBodyPartSnapshot*>& dictionary) const
{
    dictionary[ID] = this;
    for (const MechBodyPartSnapshot& child : Children)
        child.AddSelfAndChildrenToDictionary(dictionary);
}

// Works recursively: each child adds its own snapshot, with its whole subtree, to Children, and
// null children are left out. ParentID stays unset for a part without a parent, which tells the
// restore that there is nothing to reconnect.
MechBodyPartSnapshot MechBodyPart::TakeSnapshot() const
{
    const Volume& volume = GetMyVolume();
    const Frame& frame = volume.GetCurrentFrame();
    MechBodyPartSnapshot taken;
    taken.ID = _bodyPartID;
    taken.CanBeDamaged = CanBeDamaged;
    taken.CanBeDamagedByEnvironment = CanBeDamagedByEnvironment;
    taken.DisableHammerPropagation = DisableHammerPropagation;
    taken.IgnoreColorBurnForGlowingVoxels = IgnoreColorBurnForGlowingVoxels;
    if (ParentConnection.ParentBodyPart)
        taken.ParentID = ParentConnection.ParentBodyPart->GetBodyPartID();
    taken.ConnectionPositionsInParent = ParentConnection.PositionsInParent;
    taken.ConnectionPositionsInChild = ParentConnection.PositionsInChild;
    taken.Voxels = frame.Voxels;
    taken.XSize = frame.XSize, taken.YSize = frame.YSize, taken.ZSize = frame.ZSize;
    taken.FrameLocalPosition = frame.Self().LocalPosition();
    // True only if there is a hitbox, it is enabled and its object is active. The restore
    // therefore switches both the component and its object with this one flag.
    taken.EnableHitbox = volume.Hitbox && volume.Hitbox->IsActiveAndEnabled();
    taken.HitboxLayer = taken.EnableHitbox ? volume.Hitbox->Self().Layer() : 0;
    taken.MeshColliderSetting = volume.CollisionMode;
    taken.MeshColliderIsTrigger = volume.CollisionTrigger;
    taken.VolumeMaterial = volume.Material;
    taken.VolumePivot = volume.Pivot;
    taken.LocalPosition = Self().LocalPosition();
    for (const MechBodyPart* child : _childParts)
        if (child)
            taken.Children.push_back(child->TakeSnapshot());
    return taken;
}

// Leaves the part with its shape, material, collider and connection, but with blank voxels, which
// RepairBodyPart then fills in. If there is no owner, or it does not find the parent by its ID,
// the existing ParentConnection is kept.
void MechBodyPart::SetEverythingButVoxelsFromSnapshot(const MechBodyPartSnapshot& snapshot)
{
    const Character* owner = GetOwner();
    _bodyPartID = snapshot.ID;
    PartType = snapshot.ID.Type;
    CanBeDamaged = snapshot.CanBeDamaged;
    CanBeDamagedByEnvironment = snapshot.CanBeDamagedByEnvironment;
    DisableHammerPropagation = snapshot.DisableHammerPropagation;
    IgnoreColorBurnForGlowingVoxels = snapshot.IgnoreColorBurnForGlowingVoxels;
    if (MechBodyPart* parent = snapshot.ParentID && owner ? owner->GetBodyPart(*snapshot.ParentID) : nullptr)
    {
        ParentConnection = {};
        ParentConnection.ParentBodyPart = parent;
        ParentConnection.ChildBodyPart = this;
        ParentConnection.PositionsInParent = snapshot.ConnectionPositionsInParent;
        ParentConnection.PositionsInChild = snapshot.ConnectionPositionsInChild;
        parent->OnChildPartStarted(ParentConnection);
    }
    // All live voxels of the snapshot count as missing, because the frame is blanked below. With
    // 120 of them the counter starts at 120, and RepairBodyPart takes off one for each voxel it
    // restores.
    _numDestroyedOrSeparatedVoxels = snapshot.GetTotalActiveVoxels();

    Volume& volume = GetMyVolume();
    Frame& frame = volume.GetCurrentFrame();
    _currentFrame = frame;
    volume.XSize = frame.XSize = snapshot.XSize;
    volume.YSize = frame.YSize = snapshot.YSize;
    volume.ZSize = frame.ZSize = snapshot.ZSize;
    volume.Pivot = snapshot.VolumePivot;
    volume.Material = snapshot.VolumeMaterial;
    volume.CollisionMode = snapshot.MeshColliderSetting;
    volume.CollisionTrigger = snapshot.MeshColliderIsTrigger;
    frame.Voxels.Own().assign(snapshot.Voxels.size(), Voxel());
    frame.Self().SetLocalPosition(snapshot.FrameLocalPosition);
    if (BoxCollider* hitbox = volume.Hitbox)
    {
        hitbox->SetEnabled(snapshot.EnableHitbox);
        hitbox->Self().SetActive(snapshot.EnableHitbox);
        hitbox->Self().SetLayer(snapshot.HitboxLayer);
    }
    volume.CreateChunks();
    Self().SetLocalPosition(snapshot.LocalPosition);
}

// A voxel is missing if it was live in the snapshot and is no longer unharmed. The scan goes from
// z = 0 upwards, then by x, then by y. The fixed order lets RepairBodyPart and
// GetWorldPositionOfNextRepairVoxels agree on the same voxels, as long as nothing changes between
// the two calls.
MechBodyPart::Points MechBodyPart::nextVoxelsToRepair(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair) const
{
    Points missing;
    const VoxelGrid grid = _currentFrame ? _currentFrame->Grid() : VoxelGrid();
    for (int z = 0; z < grid.Size.Z; ++z)
        for (int x = 0; x < grid.Size.X; ++x)
            for (int y = 0; y < grid.Size.Y; ++y)
            {
                if (std::ssize(missing) > numVoxelsToRepair)
                    return missing;
                const std::optional<Voxel> once = snapshot.GetVoxelAtArrayPosition(x, y, z);
                if (once && IsLive(*once) && !unharmedAt(*_currentFrame, {x, y, z}))
                    missing.emplace_back(x, y, z);
            }
    return missing;
}

void MechBodyPart::RepairBodyPart(const MechBodyPartSnapshot& snapshot, int numVoxelsToRepair,
                                  const Colour& repairColor, float repairColorDuration)
{
    constexpr float brighter = 2.5f;
    VoxelsToRecolorBatch batch;
    // A restored voxel shows repairColor at once, while its own colour waits in the batch with
    // this time.
    batch.TimeToRecolor = Time().Now + repairColorDuration;
    for (const CubelithPoint& at : nextVoxelsToRepair(snapshot, numVoxelsToRepair))
    {
        // Cannot be empty here, since nextVoxelsToRepair lists only positions that the snapshot
        // contains.
        const Voxel once = *snapshot.GetVoxelAtArrayPosition(at.X, at.Y, at.Z);
        Colour own(once.Color);
        if (once.Color.A == 255)
            own = {own.R * brighter, own.G * brighter, own.B * brighter, 1};
        batch.AddColorEntry(at.X, at.Y, at.Z, own);
        _currentFrame->SetVoxelAtArrayPosition(at, {VoxelState::Active, once.Value, repairColor.Bytes()});
        --_numDestroyedOrSeparatedVoxels;

        // If the voxel was dying, it must not be destroyed after all.
        auto isThis = [&](const VoxelBeingDestroyed& one) { return one.VoxelPoint == at; };
        // The flag is cleared only if an entry was really removed, which keeps _isWaiting in step
        // with the queue.
        if (std::erase_if(_voxelsToDestroy, isThis) > 0)
            _isWaiting[static_cast<size_t>(_currentFrame->GetArrayIndex(at))] = false;
        std::erase_if(_voxelsToSetOnFire, isThis);
    }
    if (!batch.Colors.empty())
        AddRecolorBatch(std::move(batch));
    if (Character* owner = GetOwner(); owner && _numDestroyedOrSeparatedVoxels == 0)
        owner->OnBodyPartFullyRepaired(*this);
}

Vector3 MechBodyPart::GetWorldPositionOfNextRepairVoxels(const MechBodyPartSnapshot& snapshot,
                                                         int numVoxelsToRepair) const
{
    const Points next = nextVoxelsToRepair(snapshot, numVoxelsToRepair);
    if (next.empty())
        return GetVolumeWorldCenterPosition();
    CubelithPoint middle;
    for (const CubelithPoint& at : next)
        middle = middle + at;
    // Turns the sum into a mean and rounds it to a voxel. In the default rounding mode halves go
    // to the even number: x positions 1 and 4 give 2.5, which becomes 2.
    for (int axis = 0; axis < 3; ++axis)
        middle[axis] = static_cast<int>(std::lrint(middle[axis] / static_cast<double>(next.size())));
    return _currentFrame->GetVoxelWorldPosition(middle);
}

} // namespace tarnwick
