#pragma once
#include "voxel/Frame.h"
#include <deque>

namespace tarnwick
{

/// One piece of a body that breaks. It grows voxel by voxel, at the same time as the other pieces of the crack.
class ExpandingVoxelGroup
{
public:
    /// The id of the piece that has taken each voxel, or 0. All pieces of a crack share one list.
    using Groups = std::vector<int>;

    ExpandingVoxelGroup(const VoxelGrid& grid, int id);

    void ExpandToPosition(const CubelithPoint& position, Groups& groups);
    /// Returns false if there is no voxel left for it.
    bool TryExpandToNextPosition(Groups& groups);
    /// Returns the next voxel that no piece has taken in the meantime.
    std::optional<CubelithPoint> PopFirstPositionToExpandTo(const Groups& groups);
    void AddAllPositionsFrom(const ExpandingVoxelGroup& other);

    /// Ordered by when it took them.
    const std::vector<CubelithPoint>& GetPositionsExpandedTo() const { return _positionsExpandedTo; }
    /// Voxels where it met another piece.
    const std::vector<CubelithPoint>& GetPositionsNextToNeighbours() const { return _positionsNextToNeighbours; }
    int GetPositionsToExpandToCount() const { return static_cast<int>(_positionsToExpandTo.size()); }

private:
    VoxelGrid _grid;
    int _id;
    std::vector<CubelithPoint> _positionsExpandedTo, _positionsNextToNeighbours;
    std::deque<CubelithPoint> _positionsToExpandTo;
    std::vector<bool> _hasPositionToExpandTo; // by voxel index
};

/// Breaks a body of voxels into pieces. They grow side by side from one point until they have taken everything that is
/// connected to it.
class VoxelCrack
{
public:
    explicit VoxelCrack(const VoxelGrid& grid);
    explicit VoxelCrack(const Frame& frame) : VoxelCrack(frame.Grid()) {}
    /// The first point counts as living in any case. With `keepsMore`, the first piece absorbs the second if there are
    /// at least three.
    void Grow(const CubelithPoint& firstPoint, int numPieces, bool keepsMore);

    std::vector<ExpandingVoxelGroup> Pieces;
    /// True if at least one piece was tiny. In that case the largest piece has been broken up again.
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
