#pragma once
#include "voxel/Frame.h"

namespace tarnwick
{

/// Finds the islands of living voxels around damage: groups that are still connected.
class VoxelIslandDetector
{
public:
    using Island = std::vector<CubelithPoint>;

    void Setup(const Frame& frame) { _voxelFrame = &frame; }
    /// Searches from each damaged position in its six directions. If `recursionsLeft` is negative, a search continues
    /// as far as voxels touch. Otherwise it takes at most this many steps, and voxels that no search reaches belong to
    /// no island.
    void PopulateConnectedGroupsAround(const std::vector<CubelithPoint>& damagedVoxelPositions, int recursionsLeft);
    /// Voxels are ordered by when they were reached.
    const std::vector<Island>& GetConnectedGroups() const { return _islands; }
    bool AreAllVoxelsConnected() const { return _islands.size() < 2; }

private:
    /// A voxel on the path of a search.
    struct Step
    {
        CubelithPoint At;
        int Cell;
        int RecursionsLeft;
        unsigned WaysLeft; // a bit for each neighbour that has not been checked yet
    };
    /// Kept by the App to reuse its memory, since burning robots need it constantly.
    struct Work
    {
        /// The island of each voxel, surrounded by a layer of empty cells, so that no step has to check the bounds of
        /// the frame.
        std::vector<int> Cells;
        std::vector<Step> Steps;
    };
    int cellOf(const CubelithPoint& at) const { return at.X + 1 + (at.Y + 1) * _alongY + (at.Z + 1) * _alongZ; }
    void fill(Work& work, const CubelithPoint& from, int recursionsLeft);
    void absorb(Work& work, int absorbed, int into);

    int _alongY = 0, _alongZ = 0; // distance between neighbouring cells
    const Frame* _voxelFrame = nullptr;
    std::vector<Island> _islands; // during a search, absorbed islands are empty
};

} // namespace tarnwick
