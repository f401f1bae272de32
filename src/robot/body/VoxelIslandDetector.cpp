/*
 * Labels living voxels near damage with island numbers and gathers the positions of each island.
 * PopulateConnectedGroupsAround rebuilds the cells from the frame given to Setup, then fill
 * searches from those living neighbours of the damage that no search has taken. A search that
 * meets an earlier island takes it over through absorb. The cells are kept by the App but refilled
 * here, so nothing in them carries over to the next call.
 */
#include "robot/body/VoxelIslandDetector.h"
#include "engine/world/App.h"
#include "robot/body/MechBodyPart.h"
#include <bit>

namespace tarnwick
{

namespace
{
// Cells that belong to no island.
constexpr int empty = -2, unreached = -1;
constexpr CubelithPoint ways[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
} // namespace

void VoxelIslandDetector::PopulateConnectedGroupsAround(const std::vector<CubelithPoint>& damagedVoxelPositions,
                                                        int recursionsLeft)
{
    _islands.clear();
    if (damagedVoxelPositions.empty())
        return;
    const VoxelGrid grid = _voxelFrame->Grid();
    // For a grid of 4 x 3 x 2, the strides are 6 and 30, there are 120 cells, and voxel (0, 0, 0)
    // is in cell 37.
    _alongY = grid.Size.X + 2, _alongZ = _alongY * (grid.Size.Y + 2);
    Work& work = App::Current().Kept<Work>();
    work.Cells.assign(static_cast<size_t>(_alongZ * (grid.Size.Z + 2)), empty);
    const Voxel* voxel = grid.Voxels;
    for (int z = 0; z < grid.Size.Z; ++z)
        for (int y = 0; y < grid.Size.Y; ++y)
            for (int& cell : std::span(work.Cells)
                                 .subspan(static_cast<size_t>(cellOf({0, y, z})), static_cast<size_t>(grid.Size.X)))
                cell = IsLive(*voxel++) ? unreached : empty;

    // With a limit of 3, fill gets 2: it takes the neighbour and the voxels beside it, but goes no
    // further. A negative limit stays negative while it counts down, so it does not stop the
    // search.
    for (const CubelithPoint& point : damagedVoxelPositions)
        for (const CubelithPoint& way : ways)
            if (const CubelithPoint at = point + way; grid.Contains(at.X, at.Y, at.Z) && recursionsLeft != 1 &&
                                                      work.Cells[static_cast<size_t>(cellOf(at))] == unreached)
                fill(work, at, recursionsLeft - 1);
    // This has to wait until all searches are done, since erasing shifts the indices that the
    // cells hold.
    std::erase_if(_islands, [](const Island& island) { return island.empty(); });
}

// Searches depth first, in the same order as a recursive function, but without the deep stack that a body of thousands
// of voxels would need.
void VoxelIslandDetector::fill(Work& work, const CubelithPoint& from, int recursionsLeft)
{
    const int own = static_cast<int>(_islands.size());
    Island& island = _islands.emplace_back();
    island.reserve(256);
    // Same order as ways, because one bit number indexes both.
    const int strides[] = {1, -1, _alongY, -_alongY, _alongZ, -_alongZ};
    int* cells = work.Cells.data();
    auto take = [&](const CubelithPoint& at, int cell, int left)
    {
        cells[cell] = own;
        island.push_back(at);
        unsigned open = 0;
        for (int way = 0; way < 6; ++way)
        {
            const int beside = cells[cell + strides[way]];
            open |= static_cast<unsigned>((beside != empty) & (beside != own)) << way;
        }
        return Step{at, cell, left, left == 1 ? 0 : open};
    };
    for (Step step = take(from, cellOf(from), recursionsLeft); step.WaysLeft || !work.Steps.empty();)
    {
        if (!step.WaysLeft)
        {
            step = work.Steps.back();
            work.Steps.pop_back();
        }
        // The lowest bit is the next way: 0b10100 gives way 2 and leaves 0b10000.
        const int way = std::countr_zero(step.WaysLeft), cell = step.Cell + strides[way];
        step.WaysLeft &= step.WaysLeft - 1;
        // The cell may have been taken since its bit was set, so its owner is looked up again.
        if (cells[cell] == unreached)
        {
            if (step.WaysLeft)
                work.Steps.push_back(step);
            step = take(step.At + ways[way], cell, step.RecursionsLeft - 1);
        }
        else if (cells[cell] != own)
            absorb(work, cells[cell], own);
    }
}

void VoxelIslandDetector::absorb(Work& work, int absorbed, int into)
{
    Island& from = _islands[static_cast<size_t>(absorbed)];
    Island& to = _islands[static_cast<size_t>(into)];
    for (const CubelithPoint& point : from)
        work.Cells[static_cast<size_t>(cellOf(point))] = into;
    to.insert(to.end(), from.begin(), from.end());
    from = {};
}

} // namespace tarnwick
