/*
 * Answers questions about the voxel pairs that hold a child part to its parent, working from two
 * parallel index lists. Lookups across the joint go through partnerOf, which turns the lists into
 * a table on first use; the tests for a living partner then read the current frame of the part on
 * the other side. A table is not rebuilt once it has entries, so both lists must be complete
 * before the first lookup.
 */
#include "robot/body/BodyPartConnection.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

namespace
{
// Example: from {4, 2, 4} and to {7, 8, 9} give the table {-1, -1, 8, -1, 9}, because the later
// pair for 4 overwrites the earlier one.
int partnerOf(int index, std::vector<int>& map, const std::vector<int>& from, const std::vector<int>& to)
{
    if (map.empty() && !from.empty())
    {
        // The lower bound of 0 gives the table at least one entry even if every index is negative,
        // so it does not look unbuilt on the next call.
        map.assign(static_cast<size_t>(std::max(0, *std::max_element(from.begin(), from.end()))) + 1, -1);
        for (size_t i = 0; i < from.size() && i < to.size(); ++i)
            if (from[i] >= 0)
                map[static_cast<size_t>(from[i])] = to[i];
    }
    // The cast turns a negative index into a huge one, so a single comparison rejects both ends of
    // the range.
    return static_cast<size_t>(index) < map.size() ? map[static_cast<size_t>(index)] : -1;
}

bool isLive(const Frame* frame, int index)
{
    const std::optional<Voxel> voxel = frame ? frame->GetVoxelAtArrayPosition(index) : std::nullopt;
    return voxel && IsLive(*voxel);
}
} // namespace

void BodyPartConnection::Describe(TypeOf<BodyPartConnection>& type)
{
    type.Field("ChildBodyPart", &BodyPartConnection::ChildBodyPart);
    type.Field("ParentBodyPart", &BodyPartConnection::ParentBodyPart);
    type.Field("PositionsInParent", &BodyPartConnection::PositionsInParent);
    type.Field("PositionsInChild", &BodyPartConnection::PositionsInChild);
}

void BodyPartConnection::ClearPositions() { PositionsInParent = {}, PositionsInChild = {}; }

int BodyPartConnection::PartnerInChild(int indexInParent) const
{
    return partnerOf(indexInParent, _parentToChild, PositionsInParent, PositionsInChild);
}

int BodyPartConnection::PartnerInParent(int indexInChild) const
{
    return partnerOf(indexInChild, _childToParent, PositionsInChild, PositionsInParent);
}

const Frame* BodyPartConnection::childFrame() const
{
    return ChildBodyPart ? ChildBodyPart->GetCurrentFrame() : nullptr;
}

const Frame* BodyPartConnection::parentFrame() const
{
    return ParentBodyPart ? ParentBodyPart->GetCurrentFrame() : nullptr;
}

// Only asks whether a point belongs to a pair. Whether the voxels on either side are still alive
// plays no part.
bool BodyPartConnection::ParentPositionsContainAnyPoint(std::span<const CubelithPoint> parentPositions,
                                                        const Frame& parentFrame) const
{
    return std::any_of(parentPositions.begin(), parentPositions.end(),
                       [&](const CubelithPoint& point)
                       { return PartnerInChild(parentFrame.GetArrayIndex(point)) >= 0; });
}

bool BodyPartConnection::AreParentPositionsConnectedToChild(std::span<const CubelithPoint> parentPositions,
                                                            const Frame& parentFrame) const
{
    const Frame* child = childFrame();
    return child && std::any_of(parentPositions.begin(), parentPositions.end(),
                                [&](const CubelithPoint& point)
                                { return isLive(child, PartnerInChild(parentFrame.GetArrayIndex(point))); });
}

bool BodyPartConnection::AreChildPositionsConnectedToParent(std::span<const CubelithPoint> positionsInChild) const
{
    const Frame *child = childFrame(), *parent = parentFrame();
    if (!child || !parent)
        return false;
    for (const CubelithPoint& point : positionsInChild)
    {
        const int index = PartnerInParent(child->GetArrayIndex(point));
        if (index < 0)
            continue;
        // An index beyond the parent's frame is logged and skipped, so the remaining points can
        // still prove a connection.
        if (static_cast<size_t>(index) >= parent->Voxels.size())
            warnOfParentPosition(index);
        else if (isLive(parent, index))
            return true;
    }
    return false;
}

void BodyPartConnection::warnOfParentPosition(int index) const
{
    const Object& part = ParentBodyPart->Self();
    TheLog().Warning(Format("AreChildPositionsConnectedToParent Invalid parent position: {0} in {1}", index,
                            (part.Parent() ? *part.Parent() : part).Name));
}

bool BodyPartConnection::HasAnyConnectionPointsInChildToParent(const Frame& childFrame) const
{
    // A missing part counts as connected, so a root part is not reported as having lost its joint.
    // With both parts set, an empty list gives false.
    return !ChildBodyPart || !ParentBodyPart ||
           std::any_of(PositionsInChild.begin(), PositionsInChild.end(),
                       [&](int index) { return isLive(&childFrame, index); });
}

bool BodyPartConnection::AreAllConnenctionPointsInParentDestroyed(const Frame& parentFrame) const
{
    if (!ChildBodyPart || !ParentBodyPart)
        return true;
    // Without a child frame no pair can be alive on both sides, so the result is true.
    const Frame* child = childFrame();
    for (size_t i = 0; i < PositionsInParent.size() && i < PositionsInChild.size(); ++i)
    {
        const int index = PositionsInParent[i];
        // A negative index also ends up here through the cast. The pair is logged and counts as
        // destroyed.
        if (static_cast<size_t>(index) >= parentFrame.Voxels.size())
            TheLog().Error(Format("PositionsInParent[i] invalid po sition: {0}, parentFrame.Voxels.Length: {1}", index,
                                  static_cast<int>(parentFrame.Voxels.size())));
        else if (isLive(&parentFrame, index) && isLive(child, PositionsInChild[i]))
            return false;
    }
    return true;
}

} // namespace tarnwick
