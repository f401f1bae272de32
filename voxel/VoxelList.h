#pragma once
#include "engine/describe/TypeOf.h"
#include "voxel/Voxel.h"
#include <memory>
#include <utility>
#include <vector>

namespace tarnwick
{

struct MadeChunks;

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
        list._shared = std::make_shared<const Shared>(std::move(voxels));
        return list;
    }
    VoxelList& operator=(std::vector<Voxel> voxels)
    {
        _own = std::move(voxels);
        _shared = nullptr;
        return *this;
    }
    static void Describe(TypeOf<VoxelList>&) {}

    const std::vector<Voxel>& All() const { return _shared ? _shared->Voxels : _own; }
    std::vector<Voxel>& Own()
    {
        if (_shared)
            _own = std::exchange(_shared, nullptr)->Voxels;
        return _own;
    }
    operator const std::vector<Voxel>&() const { return All(); }
    /// Where chunks note what they have made of shared voxels, for those of the next copy; null once they are its own.
    std::shared_ptr<MadeChunks>* Made() const { return _shared ? &_shared->Made : nullptr; }

    size_t size() const { return All().size(); }
    bool empty() const { return All().empty(); }
    const Voxel* data() const { return All().data(); }
    auto begin() const { return All().begin(); }
    auto end() const { return All().end(); }
    const Voxel& operator[](size_t index) const { return All()[index]; }

private:
    struct Shared
    {
        explicit Shared(std::vector<Voxel> voxels) : Voxels(std::move(voxels)) {}
        std::vector<Voxel> Voxels;
        mutable std::shared_ptr<MadeChunks> Made;
    };
    std::vector<Voxel> _own;
    std::shared_ptr<const Shared> _shared;
};

} // namespace tarnwick
