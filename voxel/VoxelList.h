#pragma once
#include "engine/describe/TypeOf.h"
#include "voxel/Voxel.h"
#include <memory>
#include <utility>
#include <vector>

namespace tarnwick
{

/// The voxels of a frame. Templates hold the same body many times over: what was read from a file is shared by all
/// copies, until one of them is written to and so gets its own. Whoever keeps a pointer into it while he writes asks
/// for its Own first.
class VoxelList
{
public:
    VoxelList() = default;
    static VoxelList ToShare(std::vector<Voxel> voxels)
    {
        VoxelList list;
        list._shared = std::make_shared<const std::vector<Voxel>>(std::move(voxels));
        return list;
    }
    VoxelList& operator=(std::vector<Voxel> voxels)
    {
        _own = std::move(voxels);
        _shared = nullptr;
        return *this;
    }
    static void Describe(TypeOf<VoxelList>&) {}

    const std::vector<Voxel>& All() const { return _shared ? *_shared : _own; }
    std::vector<Voxel>& Own()
    {
        if (_shared)
            _own = *std::exchange(_shared, nullptr);
        return _own;
    }
    operator const std::vector<Voxel>&() const { return All(); }

    size_t size() const { return All().size(); }
    bool empty() const { return All().empty(); }
    const Voxel* data() const { return All().data(); }
    auto begin() const { return All().begin(); }
    auto end() const { return All().end(); }
    const Voxel& operator[](size_t index) const { return All()[index]; }

private:
    std::vector<Voxel> _own;
    std::shared_ptr<const std::vector<Voxel>> _shared;
};

} // namespace tarnwick
