#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "voxel/Frame.h"
#include <span>

namespace tarnwick
{

class MechBodyPart;

/// Where a body part is attached to its parent: pairs of voxels that touch. The child part owns the connection, and its
/// template stores it. tools/bodies finds the pairs. A part without a parent also has a connection, whose parent is
/// null. Dying voxels no longer connect anything.
class BodyPartConnection
{
public:
    Ref<MechBodyPart> ChildBodyPart;
    Ref<MechBodyPart> ParentBodyPart;
    /// Voxel indices. Entry i of one list touches entry i of the other.
    std::vector<int> PositionsInParent, PositionsInChild;

    static void Describe(TypeOf<BodyPartConnection>& type);

    bool HasBeenSevered() const { return _hasBeenSevered; }
    /// Cannot be undone.
    void MarkSevered() { _hasBeenSevered = true; }
    void ClearPositions();

    /// Returns the index of the voxel on the other side, or -1. If a voxel has several pairs, the last one counts.
    int PartnerInChild(int indexInParent) const;
    int PartnerInParent(int indexInChild) const;

    bool ParentPositionsContainAnyPoint(std::span<const CubelithPoint> parentPositions, const Frame& parentFrame) const;
    /// True if one of these voxels touches a living voxel of the other part.
    bool AreParentPositionsConnectedToChild(std::span<const CubelithPoint> parentPositions,
                                            const Frame& parentFrame) const;
    bool AreChildPositionsConnectedToParent(std::span<const CubelithPoint> positionsInChild) const;
    /// Only checks the child's side. Also true if a part is missing.
    bool HasAnyConnectionPointsInChildToParent(const Frame& childFrame) const;
    /// True if no pair has both its voxels left. Also true if a part is missing.
    bool AreAllConnenctionPointsInParentDestroyed(const Frame& parentFrame) const;

private:
    const Frame* childFrame() const;
    const Frame* parentFrame() const;
    void warnOfParentPosition(int index) const;

    bool _hasBeenSevered = false;
    // Partners by voxel index, up to the highest index used. Created on first use.
    mutable std::vector<int> _parentToChild, _childToParent;
};

} // namespace tarnwick
