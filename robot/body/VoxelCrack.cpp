#include "robot/body/VoxelCrack.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

namespace
{
constexpr size_t smallest = 6;
}

VoxelCrack::VoxelCrack(const VoxelGrid& grid)
    : _grid(grid), _takenBy(static_cast<size_t>(grid.Size.X * grid.Size.Y * grid.Size.Z))
{
}

VoxelCrack::Growing& VoxelCrack::begin()
{
    return _growing.emplace_back(Growing{++_lastId, {}, {}, std::vector<bool>(_takenBy.size())});
}

void VoxelCrack::take(Growing& piece, const CubelithPoint& point)
{
    _takenBy[static_cast<size_t>(_grid.Index(point.X, point.Y, point.Z))] = piece.Id;
    piece.Has.Positions.push_back(point);
    bool isAtSeam = false;
    for (const CubelithPoint& way : {CubelithPoint(1, 0, 0), {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}})
    {
        const CubelithPoint next = point + way;
        if (!_grid.Contains(next.X, next.Y, next.Z))
            continue;
        const size_t index = static_cast<size_t>(_grid.Index(next.X, next.Y, next.Z));
        if (piece.IsNext[index])
            continue;
        if (_takenBy[index] != 0)
            isAtSeam |= _takenBy[index] != piece.Id;
        else if (IsLive(_grid.Voxels[index]))
        {
            piece.Next.push_back(next);
            piece.IsNext[index] = true;
        }
    }
    if (isAtSeam)
        piece.Has.Seam.push_back(point);
}

std::optional<CubelithPoint> VoxelCrack::popNext(Growing& piece)
{
    while (!piece.Next.empty())
    {
        const CubelithPoint next = piece.Next.front();
        piece.Next.pop_front();
        const size_t index = static_cast<size_t>(_grid.Index(next.X, next.Y, next.Z));
        piece.IsNext[index] = false;
        if (_takenBy[index] == 0)
            return next;
    }
    return {};
}

bool VoxelCrack::growByOne(Growing& piece)
{
    const std::optional<CubelithPoint> next = popNext(piece);
    if (next)
        take(piece, *next);
    return next.has_value();
}

void VoxelCrack::growAll()
{
    for (bool hasGrown = true; hasGrown;)
    {
        hasGrown = false;
        for (Growing& piece : _growing)
            hasGrown |= growByOne(piece);
    }
}

void VoxelCrack::Grow(const CubelithPoint& firstPoint, int numPieces, bool keepsMore)
{
    take(begin(), firstPoint);
    while (!_growing[0].Next.empty() && static_cast<int>(_growing[0].Next.size()) < numPieces - 1)
        growByOne(_growing[0]);
    for (int i = 1; i < numPieces; ++i)
    {
        const std::optional<CubelithPoint> seed = popNext(_growing[0]);
        if (!seed)
            break;
        take(begin(), *seed);
    }
    growAll();
    breakUpLargest();
    if (keepsMore && numPieces >= 3 && _growing.size() >= 3)
    {
        Piece &first = _growing[0].Has, &second = _growing[1].Has;
        first.Positions.insert(first.Positions.end(), second.Positions.begin(), second.Positions.end());
        first.Seam.insert(first.Seam.end(), second.Seam.begin(), second.Seam.end());
        _growing.erase(_growing.begin() + 1);
    }
    for (Growing& piece : _growing)
        Pieces.push_back(std::move(piece.Has));
}

void VoxelCrack::breakUpLargest()
{
    auto isSmaller = [](const Growing& a, const Growing& b) { return a.Has.Positions.size() < b.Has.Positions.size(); };
    auto largest = std::max_element(_growing.begin(), _growing.end(), isSmaller);
    HadSmallPieces = std::any_of(_growing.begin(), _growing.end(),
                                 [](const Growing& piece) { return piece.Has.Positions.size() < smallest; });
    if (!HadSmallPieces || largest->Has.Positions.size() < smallest)
        return;
    const std::vector<CubelithPoint> freed = std::move(largest->Has.Positions);
    _growing.erase(largest);
    for (const CubelithPoint& point : freed)
        _takenBy[static_cast<size_t>(_grid.Index(point.X, point.Y, point.Z))] = 0;
    for (size_t seed : {size_t(0), freed.size() / 2, freed.size() - 1})
        take(begin(), freed[seed]);
    growAll();
}

} // namespace tarnwick
