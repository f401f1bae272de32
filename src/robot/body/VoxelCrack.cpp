/*
 * Splits the living voxels around a point into pieces that compete for them. Grow starts the first
 * piece, takes the seeds of the others from its queue and then lets the pieces advance in turns.
 * They share one list of ids, _groups, where 0 means free, so a voxel goes to the piece that
 * reaches it first. Once nothing can grow, the largest piece may be split again, and the first two
 * may be merged.
 */
#include "robot/body/VoxelCrack.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

namespace
{
// Six voxels are also enough for breakUpLargest to find three different seeds: indices 0, 3 and 5.
constexpr size_t smallest = 6;

size_t indexOf(const VoxelGrid& grid, const CubelithPoint& point)
{
    return static_cast<size_t>(grid.Index(point.X, point.Y, point.Z));
}
size_t sizeOf(const ExpandingVoxelGroup& piece) { return piece.GetPositionsExpandedTo().size(); }
} // namespace

// --- A piece ---

ExpandingVoxelGroup::ExpandingVoxelGroup(const VoxelGrid& grid, int id)
    : _grid(grid), _id(id), _hasPositionToExpandTo(static_cast<size_t>(grid.Size.X * grid.Size.Y * grid.Size.Z))
{
}

void ExpandingVoxelGroup::ExpandToPosition(const CubelithPoint& position, Groups& groups)
{
    groups[indexOf(_grid, position)] = _id;
    _positionsExpandedTo.push_back(position);
    bool isAtSeam = false;
    for (const CubelithPoint& way : {CubelithPoint(1, 0, 0), {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}})
    {
        const CubelithPoint next = position + way;
        if (!_grid.Contains(next.X, next.Y, next.Z))
            continue;
        const size_t index = indexOf(_grid, next);
        if (_hasPositionToExpandTo[index])
            continue;
        if (groups[index] != 0)
            isAtSeam |= groups[index] != _id;
        else if (IsLive(_grid.Voxels[index]))
        {
            _positionsToExpandTo.push_back(next);
            _hasPositionToExpandTo[index] = true;
        }
    }
    if (isAtSeam)
        _positionsNextToNeighbours.push_back(position);
}

std::optional<CubelithPoint> ExpandingVoxelGroup::PopFirstPositionToExpandTo(const Groups& groups)
{
    while (!_positionsToExpandTo.empty())
    {
        // First in, first out, so the piece spreads in layers. Another piece may have taken a
        // voxel while it waited, so each entry is checked again here.
        const CubelithPoint next = _positionsToExpandTo.front();
        _positionsToExpandTo.pop_front();
        const size_t index = indexOf(_grid, next);
        _hasPositionToExpandTo[index] = false;
        if (groups[index] == 0)
            return next;
    }
    return {};
}

bool ExpandingVoxelGroup::TryExpandToNextPosition(Groups& groups)
{
    const std::optional<CubelithPoint> next = PopFirstPositionToExpandTo(groups);
    if (next)
        ExpandToPosition(*next, groups);
    return next.has_value();
}

void ExpandingVoxelGroup::AddAllPositionsFrom(const ExpandingVoxelGroup& other)
{
    auto append = [](std::vector<CubelithPoint>& to, const std::vector<CubelithPoint>& from)
    { to.insert(to.end(), from.begin(), from.end()); };
    append(_positionsExpandedTo, other._positionsExpandedTo);
    append(_positionsNextToNeighbours, other._positionsNextToNeighbours);
}

// --- The crack ---

VoxelCrack::VoxelCrack(const VoxelGrid& grid)
    : _grid(grid), _groups(static_cast<size_t>(grid.Size.X * grid.Size.Y * grid.Size.Z))
{
}

void VoxelCrack::begin(const CubelithPoint& point)
{
    Pieces.emplace_back(_grid, ++_lastId).ExpandToPosition(point, _groups);
}

void VoxelCrack::growAll()
{
    for (bool hasGrown = true; hasGrown;)
    {
        hasGrown = false;
        // One voxel per piece and round keeps the sizes close. |= still asks the later pieces when
        // an earlier one has grown; || would skip them.
        for (ExpandingVoxelGroup& piece : Pieces)
            hasGrown |= piece.TryExpandToNextPosition(_groups);
    }
}

void VoxelCrack::Grow(const CubelithPoint& firstPoint, int numPieces, bool keepsMore)
{
    begin(firstPoint);
    // With numPieces 4, three voxels must be waiting. A rod one voxel wide, begun at its end,
    // offers only one at a time, so the first piece takes it whole and no seed is left.
    while (Pieces[0].GetPositionsToExpandToCount() > 0 && Pieces[0].GetPositionsToExpandToCount() < numPieces - 1)
        Pieces[0].TryExpandToNextPosition(_groups);
    for (int i = 1; i < numPieces; ++i)
    {
        const std::optional<CubelithPoint> seed = Pieces[0].PopFirstPositionToExpandTo(_groups);
        if (!seed)
            break;
        begin(*seed);
    }
    growAll();
    breakUpLargest();
    if (keepsMore && numPieces >= 3 && Pieces.size() >= 3)
    {
        // _groups still holds the id of the absorbed piece, so this has to come after all growth.
        Pieces[0].AddAllPositionsFrom(Pieces[1]);
        Pieces.erase(Pieces.begin() + 1);
    }
}

void VoxelCrack::breakUpLargest()
{
    const auto largest = std::ranges::max_element(Pieces, {}, sizeOf);
    HadSmallPieces =
        std::ranges::any_of(Pieces, [](const ExpandingVoxelGroup& piece) { return sizeOf(piece) < smallest; });
    if (!HadSmallPieces || sizeOf(*largest) < smallest)
        return;
    // Moved out first, because erase and the emplace_back in begin would invalidate a reference
    // into Pieces.
    const ExpandingVoxelGroup broken = std::move(*largest);
    const std::vector<CubelithPoint>& freed = broken.GetPositionsExpandedTo();
    Pieces.erase(largest);
    for (const CubelithPoint& point : freed)
        _groups[indexOf(_grid, point)] = 0;
    // The queues of the other pieces are empty by now, so only the three new pieces share the
    // freed voxels. For 20 voxels, the seeds are 0, 10 and 19.
    for (size_t seed : {size_t(0), freed.size() / 2, freed.size() - 1})
        begin(freed[seed]);
    growAll();
}

} // namespace tarnwick
