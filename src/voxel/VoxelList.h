#pragma once
#include "engine/describe/TypeOf.h"
#include "voxel/Voxel.h"
#include <memory>
#include <utility>
#include <vector>

namespace tarnwick
{

struct MadeChunks;

/// The voxels of a frame. Templates contain the same body many times, so voxels read from a file are shared by all
/// copies. A copy gets its own voxels when it is first written to. Code that keeps a pointer into the list while it
/// writes must call Own first.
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
    /// Where chunks store what they have made from shared voxels, for the chunks of the next copy. null once the voxels
    /// are no longer shared.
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
