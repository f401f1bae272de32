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

/// One animation frame of a volume: a box of voxels, divided into chunks with a mesh each. Changing a voxel queues the
/// chunks that show it. They are meshed again in the next batched update, which is at most a few frames later.
///
/// Positions are array positions (whole numbers from 0), local positions (the frame's own space) or world positions.
/// They are truncated towards zero. Reads outside the frame return nothing, and writes there are ignored.
class Frame : public ManagedBehaviour
{
public:
    Ref<Object> ChunkTemplate;
    Ref<Volume> ParentVolume;
    /// Code that writes here directly must call SetChunkAtVoxelPositionDirty for each position.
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
    /// For code that reads many voxels. Empty while there are no voxels.
    VoxelGrid Grid() const { return {Voxels.data(), Voxels.empty() ? CubelithPoint() : Size()}; }
    CubelithPoint Size() const { return {XSize, YSize, ZSize}; }

    // Positions.
    int GetArrayIndex(int x, int y, int z) const { return x + XSize * (y + YSize * z); }
    int GetArrayIndex(const CubelithPoint& at) const { return GetArrayIndex(at.X, at.Y, at.Z); }
    CubelithPoint GetVoxelArrayPosition(int index) const
    {
        return {index % XSize, index / XSize % YSize, index / (XSize * YSize)};
    }
    CubelithPoint GetVoxelArrayPosition(const Vector3& world) const;
    CubelithPoint GetVoxelArrayPositionFromLocalPos(const Vector3& local) const;
    Vector3 GetVoxelPosition(const Vector3& world) const { return GetVoxelArrayPosition(world).ToVector3(); }
    /// World position of the voxel's centre.
    Vector3 GetVoxelWorldPosition(int x, int y, int z) const { return Self().PointToWorld(GetLocalPostion(x, y, z)); }
    Vector3 GetVoxelWorldPosition(const CubelithPoint& at) const { return GetVoxelWorldPosition(at.X, at.Y, at.Z); }
    Vector3 GetLocalPostion(int x, int y, int z) const;
    /// True if the position is within the frame's size of its origin, in either direction along each axis.
    bool IsLocalPositionInBounds(const Vector3& local) const;
    bool IsWorldPositionInBounds(const Vector3& world) const
    {
        return IsLocalPositionInBounds(Self().PointToLocal(world));
    }

    // Writing. Chunks are queued only if the value or something visible changes.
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
    /// These two return the array position, even if it is outside the frame.
    Vector3 SetVoxelAtWorldPosition(const Vector3& world, const Voxel& voxel);
    Vector3 SetVoxelStateAtWorldPosition(const Vector3& world, VoxelState state);

    // Meshing.
    void SetChunkAtVoxelPositionDirty(int x, int y, int z);
    void SetChunkAtVoxelPositionDirty(const CubelithPoint& at) { SetChunkAtVoxelPositionDirty(at.X, at.Y, at.Z); }
    void UpdateAllChunksNextFrame();
    /// Meshes all chunks immediately.
    void UpdateAllChunks();
    /// Meshes the queued chunks immediately.
    void UpdateChunks();
    /// Minimum real time between two batched updates, in seconds. There is none if this is 0 or less.
    void SetMinWaitBetweenChunkUpdates(float seconds) { _minWaitBetweenChunkUpdates = seconds; }
    void SkipAheadToNextMinWaitBetweenchunks();
    /// The queued chunks.
    const std::vector<CubelithPoint>& ChunksToUpdate() const { return _chunksToUpdate; }
    /// Looks up the chunk objects, and creates them if they are missing. Returns false if the frame cannot have any.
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
    /// Shifts all voxels, wrapping around at the edges.
    void ScrollX(int amount) { scroll(0, amount); }
    void ScrollY(int amount) { scroll(1, amount); }
    void ScrollZ(int amount) { scroll(2, amount); }

    // Storing.
    Bytes ToCompressedByteArray() const { return StoredVoxels::Store(Grid()); }
    void FromCompressedByteArray(std::span<const uint8_t> stream)
    {
        Voxels = VoxelList::ToShare(StoredVoxels::Restore(stream, Size()));
    }
    /// Only has an effect in the tools: damage done during play is never saved.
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

    std::vector<Ref<Chunk>> _chunks; // ordered by i, then j, then k
    CubelithPoint _cells;            // number of chunks along each axis
    std::vector<CubelithPoint> _chunksToUpdate;
    float _minWaitBetweenChunkUpdates = -1;
    double _lastChunkUpdateTime = 0;
};

} // namespace tarnwick
