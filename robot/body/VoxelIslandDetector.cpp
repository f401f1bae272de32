#include "robot/body/VoxelIslandDetector.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

void VoxelIslandDetector::PopulateConnectedGroupsAround(const std::vector<CubelithPoint>& damagedVoxelPositions,
                                                        int recursionsLeft)
{
    _islandOf.assign(_voxelFrame->Voxels.size(), -1);
    _islands.clear();
    for (const CubelithPoint& point : damagedVoxelPositions)
    {
        // Each neighbour begins a fill of its own, so one after the other.
        const int r = recursionsLeft - 1;
        fill({point.X + 1, point.Y, point.Z, r});
        fill({point.X - 1, point.Y, point.Z, r});
        fill({point.X, point.Y + 1, point.Z, r});
        fill({point.X, point.Y - 1, point.Z, r});
        fill({point.X, point.Y, point.Z + 1, r});
        fill({point.X, point.Y, point.Z - 1, r});
    }
    std::erase_if(_islands, [](const Island& island) { return island.empty(); });
}

void VoxelIslandDetector::fill(const Step& from)
{
    // Depth first, as a function that calls itself would go; but a body of thousands of voxels needs no deep stack.
    const VoxelGrid grid = _voxelFrame->Grid();
    int island = -1;
    _steps.assign(1, from);
    while (!_steps.empty())
    {
        const Step step = _steps.back();
        _steps.pop_back();
        if (!grid.Contains(step.X, step.Y, step.Z) || step.RecursionsLeft == 0)
            continue;
        const int index = grid.Index(step.X, step.Y, step.Z);
        int& of = _islandOf[static_cast<size_t>(index)];
        if (of >= 0)
        {
            if (island >= 0 && of != island)
                absorb(of, island);
            continue;
        }
        if (!IsLive(grid.Voxels[index]))
            continue;
        if (island < 0)
        {
            island = static_cast<int>(_islands.size());
            _islands.emplace_back();
        }
        of = island;
        _islands[static_cast<size_t>(island)].emplace_back(step.X, step.Y, step.Z);
        pushNeighbours(step, step.RecursionsLeft - 1);
    }
}

void VoxelIslandDetector::pushNeighbours(const Step& of, int recursionsLeft)
{
    // The last one pushed is the next to be visited.
    _steps.push_back({of.X, of.Y, of.Z - 1, recursionsLeft});
    _steps.push_back({of.X, of.Y, of.Z + 1, recursionsLeft});
    _steps.push_back({of.X, of.Y - 1, of.Z, recursionsLeft});
    _steps.push_back({of.X, of.Y + 1, of.Z, recursionsLeft});
    _steps.push_back({of.X - 1, of.Y, of.Z, recursionsLeft});
    _steps.push_back({of.X + 1, of.Y, of.Z, recursionsLeft});
}

void VoxelIslandDetector::absorb(int absorbed, int into)
{
    Island& from = _islands[static_cast<size_t>(absorbed)];
    Island& to = _islands[static_cast<size_t>(into)];
    for (const CubelithPoint& point : from)
        _islandOf[static_cast<size_t>(_voxelFrame->GetArrayIndex(point))] = into;
    to.insert(to.end(), from.begin(), from.end());
    from = {};
}

} // namespace tarnwick
