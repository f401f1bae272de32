#include "robot/body/VoxelIslandDetector.h"
#include "engine/world/App.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

void VoxelIslandDetector::PopulateConnectedGroupsAround(const std::vector<CubelithPoint>& damagedVoxelPositions,
                                                        int recursionsLeft)
{
    Work& work = App::Current().Kept<Work>();
    work.IslandOf.assign(_voxelFrame->Voxels.size(), -1);
    _islands.clear();
    for (const CubelithPoint& point : damagedVoxelPositions)
    {
        // Each neighbour begins a fill of its own, so one after the other.
        const int r = recursionsLeft - 1;
        fill(work, {point.X + 1, point.Y, point.Z, 0, r});
        fill(work, {point.X - 1, point.Y, point.Z, 0, r});
        fill(work, {point.X, point.Y + 1, point.Z, 0, r});
        fill(work, {point.X, point.Y - 1, point.Z, 0, r});
        fill(work, {point.X, point.Y, point.Z + 1, 0, r});
        fill(work, {point.X, point.Y, point.Z - 1, 0, r});
    }
    std::erase_if(_islands, [](const Island& island) { return island.empty(); });
}

void VoxelIslandDetector::fill(Work& work, const Step& from)
{
    // Depth first, as a function that calls itself would go; but a body of thousands of voxels needs no deep stack.
    const VoxelGrid grid = _voxelFrame->Grid();
    const int alongY = grid.Size.X, alongZ = grid.Size.X * grid.Size.Y;
    int island = -1;
    // What would be in vain is left out at once: it may still be in vain when its turn comes.
    auto push = [&](int x, int y, int z, int index, int recursionsLeft)
    {
        if (grid.Contains(x, y, z) && recursionsLeft != 0 && IsLive(grid.Voxels[index]) &&
            (island < 0 || work.IslandOf[static_cast<size_t>(index)] != island))
            work.Steps.push_back({x, y, z, index, recursionsLeft});
    };
    work.Steps.clear();
    push(from.X, from.Y, from.Z, grid.Index(from.X, from.Y, from.Z), from.RecursionsLeft);
    while (!work.Steps.empty())
    {
        const Step at = work.Steps.back();
        work.Steps.pop_back();
        int& of = work.IslandOf[static_cast<size_t>(at.Index)];
        if (of >= 0)
        {
            if (island >= 0 && of != island)
                absorb(work, of, island);
            continue;
        }
        if (island < 0)
        {
            island = static_cast<int>(_islands.size());
            _islands.emplace_back().reserve(256);
        }
        of = island;
        _islands[static_cast<size_t>(island)].emplace_back(at.X, at.Y, at.Z);
        // The last one pushed is the next to be visited.
        const int left = at.RecursionsLeft - 1;
        push(at.X, at.Y, at.Z - 1, at.Index - alongZ, left);
        push(at.X, at.Y, at.Z + 1, at.Index + alongZ, left);
        push(at.X, at.Y - 1, at.Z, at.Index - alongY, left);
        push(at.X, at.Y + 1, at.Z, at.Index + alongY, left);
        push(at.X - 1, at.Y, at.Z, at.Index - 1, left);
        push(at.X + 1, at.Y, at.Z, at.Index + 1, left);
    }
}

void VoxelIslandDetector::absorb(Work& work, int absorbed, int into)
{
    Island& from = _islands[static_cast<size_t>(absorbed)];
    Island& to = _islands[static_cast<size_t>(into)];
    for (const CubelithPoint& point : from)
        work.IslandOf[static_cast<size_t>(_voxelFrame->GetArrayIndex(point))] = into;
    to.insert(to.end(), from.begin(), from.end());
    from = {};
}

} // namespace tarnwick
