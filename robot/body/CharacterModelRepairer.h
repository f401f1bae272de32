#pragma once
#include "robot/body/MechBodyPartSnapshot.h"

namespace tarnwick
{

class Character;
class MechBodyPart;

/// On a robot that can be repaired in play: remembers its body as it was shortly after it was made, and says which
/// part needs work next. Until then it knows of none. What it hands out is good as long as it is there.
class CharacterModelRepairer : public Component
{
public:
    /// That one or one that hangs on it, so that a limb is finished first; else any. None when all is whole.
    const MechBodyPartSnapshot* GetNextSnapshotToRestore(const MechBodyPartSnapshot* startingSnapshot) const;
    /// Parents before their children.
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
