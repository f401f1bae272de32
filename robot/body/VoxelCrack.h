#pragma once
#include "voxel/Frame.h"
#include <deque>

namespace tarnwick
{

/// One piece of a body of voxels that breaks. It grows voxel by voxel, while the others of the same crack do.
class ExpandingVoxelGroup
{
public:
    /// Which group has taken each voxel, by its number; 0 for none. One list for all groups of a crack.
    using Groups = std::vector<int>;

    ExpandingVoxelGroup(const VoxelGrid& grid, int id);

    void ExpandToPosition(const CubelithPoint& position, Groups& groups);
    /// False when there is no voxel left for it.
    bool TryExpandToNextPosition(Groups& groups);
    /// The next one that nobody has taken meanwhile.
    std::optional<CubelithPoint> PopFirstPositionToExpandTo(const Groups& groups);
    void AddAllPositionsFrom(const ExpandingVoxelGroup& other);

    /// In the order in which it took them.
    const std::vector<CubelithPoint>& GetPositionsExpandedTo() const { return _positionsExpandedTo; }
    /// Where it met another one.
    const std::vector<CubelithPoint>& GetPositionsNextToNeighbours() const { return _positionsNextToNeighbours; }
    int GetPositionsToExpandToCount() const { return static_cast<int>(_positionsToExpandTo.size()); }

private:
    VoxelGrid _grid;
    int _id;
    std::vector<CubelithPoint> _positionsExpandedTo, _positionsNextToNeighbours;
    std::deque<CubelithPoint> _positionsToExpandTo;
    std::vector<bool> _hasPositionToExpandTo; // by voxel
};

/// Breaks a body of voxels into pieces: they grow side by side from one point until all that hangs together there is
/// shared out.
class VoxelCrack
{
public:
    explicit VoxelCrack(const VoxelGrid& grid);
    explicit VoxelCrack(const Frame& frame) : VoxelCrack(frame.Grid()) {}
    /// The first point counts as living in any case. With `keepsMore` the first piece takes up the second one, if there
    /// are three.
    void Grow(const CubelithPoint& firstPoint, int numPieces, bool keepsMore);

    std::vector<ExpandingVoxelGroup> Pieces;
    /// At least one came out tiny; the largest has been broken up again then.
    bool HadSmallPieces = false;

private:
    void begin(const CubelithPoint& point);
    void growAll();
    void breakUpLargest();

    const VoxelGrid _grid;
    ExpandingVoxelGroup::Groups _groups;
    int _lastId = 0;
};

} // namespace tarnwick
