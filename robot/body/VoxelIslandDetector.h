#pragma once
#include "voxel/Frame.h"

namespace tarnwick
{

/// Finds the islands of living voxels around damage: which of them still hang together.
class VoxelIslandDetector
{
public:
    using Island = std::vector<CubelithPoint>;

    void Setup(const Frame& frame) { _voxelFrame = &frame; }
    /// From each damaged place in its six directions. Below zero the fill goes as far as voxels touch; otherwise each
    /// goes so many steps at the most, and what none reaches belongs to no island.
    void PopulateConnectedGroupsAround(const std::vector<CubelithPoint>& damagedVoxelPositions, int recursionsLeft);
    /// In the order in which they were reached.
    const std::vector<Island>& GetConnectedGroups() const { return _islands; }
    bool AreAllVoxelsConnected() const { return _islands.size() < 2; }

private:
    /// A voxel on the way of a fill.
    struct Step
    {
        CubelithPoint At;
        int Cell;
        int RecursionsLeft;
        unsigned WaysLeft; // a bit for each neighbour that is still to be looked at
    };
    /// Kept by the App, for the memory: burning robots ask all the time.
    struct Work
    {
        /// The island of each voxel, with an empty layer all around: no step needs to ask where the frame ends.
        std::vector<int> Cells;
        std::vector<Step> Steps;
    };
    int cellOf(const CubelithPoint& at) const { return at.X + 1 + (at.Y + 1) * _alongY + (at.Z + 1) * _alongZ; }
    void fill(Work& work, const CubelithPoint& from, int recursionsLeft);
    void absorb(Work& work, int absorbed, int into);

    int _alongY = 0, _alongZ = 0; // from cell to cell
    const Frame* _voxelFrame = nullptr;
    std::vector<Island> _islands; // while filling, absorbed ones are empty
};

} // namespace tarnwick
