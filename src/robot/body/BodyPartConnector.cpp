/*
 * Finds voxels of a part that touch a volume further up the object tree, and stores them as index
 * pairs in the part's ParentConnection. Connect picks the parent volume, runs pairUp over the
 * part's filled voxels, may narrow the result to one layer, and links the two parts only if a pair
 * was found. Neighbours are compared by world position, since the two grids have their own indices
 * and placement.
 */
#include "robot/body/BodyPartConnector.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
// An override wins. Otherwise the nearest ancestor with a volume on a direct child is used, and
// the climb ends at the object that holds the Character.
Volume* parentVolume(const MechBodyPart& part)
{
    if (part.ConnectedParentOverride)
        return part.ConnectedParentOverride;
    const Object* slot = part.Self().Parent();
    // Starts one level above the slot, because the slot's children include the part itself, whose
    // own volume could be found.
    for (const Object* object = slot ? slot->Parent() : nullptr; object && !object->Find<Character>();
         object = object->Parent())
        for (const Object* child : object->Children())
            if (Volume* volume = child->Find<Volume>())
                return volume;
    return nullptr;
}

bool has(const std::vector<int>& positions, int index)
{
    return std::find(positions.begin(), positions.end(), index) != positions.end();
}

/// Pairs a voxel with a neighbouring voxel of the parent that has no partner yet.
void pairUp(BodyPartConnection& connection, const Frame& own, const Frame& parent, const CubelithPoint& at)
{
    // In voxel edges: a face neighbour at 1 passes with some misalignment, a diagonal one at about
    // 1.41 does not.
    constexpr float reach = 1.2f;
    const int index = own.GetArrayIndex(at);
    const Vector3 centre = own.GetVoxelWorldPosition(at);
    // Example: a voxel size of 0.1 at scale 2 gives a limit of 0.24.
    const float furthest = reach * parent.ParentVolume->VoxelSize * parent.Self().WorldScale().X;
    for (const CubelithPoint& way : {CubelithPoint(1, 0, 0), {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}})
    {
        const Vector3 beside = own.GetVoxelWorldPosition(at + way);
        const std::optional<Voxel> voxel = parent.GetVoxelAtWorldPosition(beside);
        if (!parent.IsWorldPositionInBounds(beside) || !voxel || !voxel->Active())
            continue;
        const CubelithPoint there = parent.GetVoxelArrayPosition(beside);
        const int indexThere = parent.GetArrayIndex(there);
        // The lookup snaps to a whole voxel, so the distance is measured again from that voxel's
        // centre. Once this voxel has a partner, the remaining directions are rejected here too.
        if (Distance(parent.GetVoxelWorldPosition(there), centre) > furthest ||
            has(connection.PositionsInChild, index) || has(connection.PositionsInParent, indexThere))
            continue;
        connection.PositionsInChild.push_back(index);
        connection.PositionsInParent.push_back(indexThere);
    }
}
} // namespace

void BodyPartConnector::Connect(MechBodyPart& part)
{
    const Volume* volume = parentVolume(part);
    MechBodyPart* parentPart = volume ? volume->Find<MechBodyPart>() : Found<MechBodyPart>();
    if (!parentPart)
        return;
    const Frame& own = part.GetMyVolume().GetCurrentFrame();
    const Frame& parent = volume->GetCurrentFrame();
    BodyPartConnection& connection = part.ParentConnection;
    const VoxelGrid grid = own.Grid();
    for (int x = 0; x < grid.Size.X; ++x)
        for (int y = 0; y < grid.Size.Y; ++y)
            for (int z = 0; z < grid.Size.Z; ++z)
                if (grid.IsVoxelAt(x, y, z))
                    pairUp(connection, own, parent, {x, y, z});

    if ((part.OnlyConnectTopYToParent || part.OnlyConnectBottomYToParent) && !connection.PositionsInChild.empty())
    {
        // The contacts are copied out first, because ClearPositions empties the list they come
        // from.
        std::vector<CubelithPoint> contacts;
        for (int index : connection.PositionsInChild)
            contacts.push_back(own.GetVoxelArrayPosition(index));
        auto isLower = [](const CubelithPoint& a, const CubelithPoint& b) { return a.Y < b.Y; };
        const auto [lowest, highest] = std::minmax_element(contacts.begin(), contacts.end(), isLower);
        // If both flags are set, the top layer wins. Contacts at Y 3, 3 and 5 then leave only the
        // one at 5.
        const int layer = part.OnlyConnectTopYToParent ? highest->Y : lowest->Y;
        // Pairing again from empty lists frees the parent voxels that contacts in other layers had
        // taken.
        connection.ClearPositions();
        for (const CubelithPoint& contact : contacts)
            if (contact.Y == layer)
                pairUp(connection, own, parent, contact);
    }
    if (!connection.PositionsInChild.empty())
        connection.ParentBodyPart = parentPart, connection.ChildBodyPart = part;
    TheLog().Message(Format("{0} {1} ||| parent connections: {2}", part.Name(), part.Self().Parent()->Name,
                            static_cast<int>(connection.PositionsInChild.size())));
}

void BodyPartConnector::ConnectAll(Object& root)
{
    for (MechBodyPart* part : root.AllBelow<MechBodyPart>(Look::Everywhere))
        Connect(*part);
}

} // namespace tarnwick
