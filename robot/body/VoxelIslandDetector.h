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
    struct Step
    {
        int X, Y, Z, Index;
        int RecursionsLeft;
    };
    /// Kept by the App, for the memory: burning robots ask all the time.
    struct Work
    {
        std::vector<int> IslandOf; // by voxel; -1 for none
        std::vector<Step> Steps;
    };
    void fill(Work& work, const Step& from);
    void absorb(Work& work, int absorbed, int into);

    const Frame* _voxelFrame = nullptr;
    std::vector<Island> _islands; // while filling, absorbed ones are empty
};

} // namespace tarnwick
