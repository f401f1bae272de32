#pragma once
#include "core/foundation/ManagedBehaviour.h"
#include "engine/describe/TypeOf.h"
#include "voxel/StoredVoxels.h"
#include "voxel/VoxelList.h"
#include <optional>

namespace tarnwick
{

class Chunk;
class Volume;

enum class FillMode : int32_t
{
    AllVoxels,
    BaseOnly,
    None
};

/// One picture of a volume: a box of voxels, cut into chunks of which each has a mesh. A change of voxels queues the
/// chunks it shows in; they are meshed again in the next batched update, some frames later at the most.
///
/// A place is an array position (whole numbers from 0), a local position (the frame's own space) or a world position.
/// Positions are cut towards zero. Reading outside gives nothing, and writing there does nothing.
class Frame : public ManagedBehaviour
{
public:
    Ref<Object> ChunkTemplate;
    Ref<Volume> ParentVolume;
    /// Whoever writes here directly calls SetChunkAtVoxelPositionDirty for each place.
    VoxelList Voxels;
    int XSize = 32, YSize = 32, ZSize = 32;
    std::shared_ptr<StoredVoxels> bserializedVoxels;

    static void Describe(TypeOf<Frame>& type);

    // Reading.
    std::optional<Voxel> GetVoxelAtArrayPosition(int x, int y, int z) const;
    std::optional<Voxel> GetVoxelAtArrayPosition(const CubelithPoint& at) const
    {
        return GetVoxelAtArrayPosition(at.X, at.Y, at.Z);
    }
    std::optional<Voxel> GetVoxelAtArrayPosition(int index) const;
    std::optional<Voxel> GetVoxelAtLocalPosition(const Vector3& local) const;
    std::optional<Voxel> GetVoxelAtWorldPosition(const Vector3& world) const;
    /// For those who read many. Empty while there are no voxels.
    VoxelGrid Grid() const { return {Voxels.data(), Voxels.empty() ? CubelithPoint() : Size()}; }
    CubelithPoint Size() const { return {XSize, YSize, ZSize}; }

    // Places.
    int GetArrayIndex(int x, int y, int z) const { return x + XSize * (y + YSize * z); }
    int GetArrayIndex(const CubelithPoint& at) const { return GetArrayIndex(at.X, at.Y, at.Z); }
    CubelithPoint GetVoxelArrayPosition(int index) const
    {
        return {index % XSize, index / XSize % YSize, index / (XSize * YSize)};
    }
    CubelithPoint GetVoxelArrayPosition(const Vector3& world) const;
    CubelithPoint GetVoxelArrayPositionFromLocalPos(const Vector3& local) const;
    Vector3 GetVoxelPosition(const Vector3& world) const { return GetVoxelArrayPosition(world).ToVector3(); }
    /// Of the voxel's centre.
    Vector3 GetVoxelWorldPosition(int x, int y, int z) const { return Self().PointToWorld(GetLocalPostion(x, y, z)); }
    Vector3 GetVoxelWorldPosition(const CubelithPoint& at) const { return GetVoxelWorldPosition(at.X, at.Y, at.Z); }
    Vector3 GetLocalPostion(int x, int y, int z) const;
    /// Within the frame's size of its origin, to either side.
    bool IsLocalPositionInBounds(const Vector3& local) const;
    bool IsWorldPositionInBounds(const Vector3& world) const
    {
        return IsLocalPositionInBounds(Self().PointToLocal(world));
    }

    // Writing. Chunks are queued only when something changes that can be seen, or the value.
    void SetVoxelAtArrayPosition(int x, int y, int z, const Voxel& voxel);
    void SetVoxelAtArrayPosition(const CubelithPoint& at, const Voxel& voxel)
    {
        SetVoxelAtArrayPosition(at.X, at.Y, at.Z, voxel);
    }
    void SetVoxelStateAtArrayPosition(int x, int y, int z, VoxelState state);
    void SetVoxelStateAtArrayPosition(const CubelithPoint& at, VoxelState state)
    {
        SetVoxelStateAtArrayPosition(at.X, at.Y, at.Z, state);
    }
    /// These two return the array position, whether it is inside or not.
    Vector3 SetVoxelAtWorldPosition(const Vector3& world, const Voxel& voxel);
    Vector3 SetVoxelStateAtWorldPosition(const Vector3& world, VoxelState state);

    // Meshing.
    void SetChunkAtVoxelPositionDirty(int x, int y, int z);
    void SetChunkAtVoxelPositionDirty(const CubelithPoint& at) { SetChunkAtVoxelPositionDirty(at.X, at.Y, at.Z); }
    void UpdateAllChunksNextFrame();
    /// At once.
    void UpdateAllChunks();
    /// The queued ones, at once.
    void UpdateChunks();
    /// Seconds of real time between two passes of the batched update; 0 or less means none.
    void SetMinWaitBetweenChunkUpdates(float seconds) { _minWaitBetweenChunkUpdates = seconds; }
    void SkipAheadToNextMinWaitBetweenchunks();
    /// Chunks that wait.
    const std::vector<CubelithPoint>& ChunksToUpdate() const { return _chunksToUpdate; }
    /// Looks the chunk objects up, or makes them; false when there are none to be had.
    bool GetChunkReferences();
    void CreateChunks();
    void GenerateMeshColliders();
    void DestroyMeshColliders();
    void RefreshMaterial();
    void UpdatePivot();

    // The whole frame.
    void GenerateBasic(FillMode fillMode);
    void GenerateNewFrame();
    void GenerateNewFrame(const Frame& source);
    void Rebuild();
    /// Round and round; less than the frame's size either way.
    void ScrollX(int amount) { scroll(0, amount); }
    void ScrollY(int amount) { scroll(1, amount); }
    void ScrollZ(int amount) { scroll(2, amount); }

    // Storing.
    Bytes ToCompressedByteArray() const { return StoredVoxels::Store(Grid()); }
    void FromCompressedByteArray(std::span<const uint8_t> stream)
    {
        Voxels = VoxelList::ToShare(StoredVoxels::Restore(stream, Size()));
    }
    /// Tools only: damage done in play never reaches what is stored.
    void SaveForSerialize();
    void OnAfterDeserialize();

    void OnCreated() override;
    void OnStarted() override;
    void UpdateMe() override;

private:
    Found<Object> chunksObject() const { return Self().ChildNamed("Chunks"); }
    void destroyChunks();
    Chunk* chunkAt(const CubelithPoint& cell) const;
    void addChunkToUpdateList(const CubelithPoint& cell);
    void queueAround(int x, int y, int z);
    void generate(const CubelithPoint& cell);
    bool mayHaveChunks() const;
    void scroll(int axis, int amount);

    std::vector<Ref<Chunk>> _chunks; // i slowest, k fastest
    CubelithPoint _cells;            // how many each way
    std::vector<CubelithPoint> _chunksToUpdate;
    float _minWaitBetweenChunkUpdates = -1;
    double _lastChunkUpdateTime = 0;
};

} // namespace tarnwick
