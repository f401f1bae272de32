#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "voxel/Frame.h"
#include <span>

namespace tarnwick
{

class MechBodyPart;

/// Where a body part hangs on its parent: pairs of voxels that touch. The child part owns it, and its template holds
/// it; tools/bodies finds the pairs. A part without a parent has one too, which names nobody. Voxels that are dying
/// hold nothing any more.
class BodyPartConnection
{
public:
    Ref<MechBodyPart> ChildBodyPart;
    Ref<MechBodyPart> ParentBodyPart;
    /// Places in the frames' lists of voxels; entry i of one touches entry i of the other.
    std::vector<int> PositionsInParent, PositionsInChild;

    static void Describe(TypeOf<BodyPartConnection>& type);

    bool HasBeenSevered() const { return _hasBeenSevered; }
    /// For good.
    void MarkSevered() { _hasBeenSevered = true; }
    void ClearPositions();

    /// The voxel on the other side, or -1. Of several pairs the last one counts.
    int PartnerInChild(int indexInParent) const;
    int PartnerInParent(int indexInChild) const;

    bool ParentPositionsContainAnyPoint(std::span<const CubelithPoint> parentPositions, const Frame& parentFrame) const;
    /// Whether one of these holds a living voxel of the other part.
    bool AreParentPositionsConnectedToChild(std::span<const CubelithPoint> parentPositions,
                                            const Frame& parentFrame) const;
    bool AreChildPositionsConnectedToParent(std::span<const CubelithPoint> positionsInChild) const;
    /// Looks at the child's side alone. True when a part is missing.
    bool HasAnyConnectionPointsInChildToParent(const Frame& childFrame) const;
    /// No pair has both its voxels left. True when a part is missing.
    bool AreAllConnenctionPointsInParentDestroyed(const Frame& parentFrame) const;

private:
    const Frame* childFrame() const;
    const Frame* parentFrame() const;
    void warnOfParentPosition(int index) const;

    bool _hasBeenSevered = false;
    // By index, as long as the highest one; made when first asked for.
    mutable std::vector<int> _parentToChild, _childToParent;
};

} // namespace tarnwick
