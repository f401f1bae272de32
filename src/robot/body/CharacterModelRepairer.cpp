/*
 * Waits briefly, records the tree of body parts once, and afterwards compares the robot's parts
 * with that record to find what needs repair. OnFrame sets the owner, the root snapshot and the
 * dictionary together, and the queries depend on them. The dictionary points into the root
 * snapshot, so that must stay in place once it is filled.
 */
#include "robot/body/CharacterModelRepairer.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void CharacterModelRepairer::OnFrame()
{
    constexpr float untilAllPartsAreThere = 0.3f;
    // With frames of 0.2 seconds, two frames wait and the third takes the snapshot.
    if (_timeWaitedBeforeTakingSnapshot <= untilAllPartsAreThere)
    {
        _timeWaitedBeforeTakingSnapshot += Time().Delta;
        return;
    }
    // Comes before the check for a root, so it also applies when no body part is found. The
    // queries then keep returning null.
    EndFrameSteps();
    MechBodyPart* root = Self().FindNearestBelow<MechBodyPart>(Look::Everywhere);
    if (!root)
        return;
    _owner = root->GetOwner();
    _rootBodyPartSnapshot = root->TakeSnapshot();
    _rootBodyPartSnapshot->AddSelfAndChildrenToDictionary(_snapshotDictionary);
}

const MechBodyPartSnapshot*
CharacterModelRepairer::FindDamagedSnapshotUnderHierarchy(const MechBodyPartSnapshot* snapshot) const
{
    if (!snapshot)
        return nullptr;
    const MechBodyPart* part = _owner->GetBodyPart(snapshot->ID);
    // A part the owner no longer has counts as damaged. The part is judged before its children, so
    // nothing is restored ahead of what it hangs on.
    if (!part || part->HasDestroyedNumVoxels(1))
        return snapshot;
    for (const MechBodyPartSnapshot& child : snapshot->Children)
        if (const MechBodyPartSnapshot* damaged = FindDamagedSnapshotUnderHierarchy(&child))
            return damaged;
    return nullptr;
}

const MechBodyPartSnapshot*
CharacterModelRepairer::GetNextSnapshotToRestore(const MechBodyPartSnapshot* startingSnapshot) const
{
    if (const MechBodyPartSnapshot* damaged = FindDamagedSnapshotUnderHierarchy(startingSnapshot))
        return damaged;
    return _rootBodyPartSnapshot ? FindDamagedSnapshotUnderHierarchy(&*_rootBodyPartSnapshot) : nullptr;
}

const MechBodyPartSnapshot* CharacterModelRepairer::GetSnapshot(const MechBodyPartID& bodyPartID) const
{
    const auto found = _snapshotDictionary.find(bodyPartID);
    return found == _snapshotDictionary.end() ? nullptr : found->second;
}

} // namespace tarnwick
