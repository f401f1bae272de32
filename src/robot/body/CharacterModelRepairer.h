#pragma once
#include "robot/body/MechBodyPartSnapshot.h"

namespace tarnwick
{

class Character;
class MechBodyPart;

/// Sits on a robot that can be repaired during play. It records the robot's body shortly after its creation, and
/// returns which part needs repair next. Before the recording it returns null. The returned pointers are valid as long
/// as this component exists.
class CharacterModelRepairer : public Component
{
public:
    /// Checks `startingSnapshot` and the parts attached to it first, so that one limb is finished before the next.
    /// Returns null if everything is intact.
    const MechBodyPartSnapshot* GetNextSnapshotToRestore(const MechBodyPartSnapshot* startingSnapshot) const;
    /// Returns parents before their children.
    const MechBodyPartSnapshot* FindDamagedSnapshotUnderHierarchy(const MechBodyPartSnapshot* snapshot) const;
    const MechBodyPartSnapshot* GetSnapshot(const MechBodyPartID& bodyPartID) const;

    void OnFrame() override;

private:
    std::optional<MechBodyPartSnapshot> _rootBodyPartSnapshot;
    Ref<Character> _owner;
    float _timeWaitedBeforeTakingSnapshot = 0;
    std::map<MechBodyPartID, const MechBodyPartSnapshot*> _snapshotDictionary;
};

} // namespace tarnwick
