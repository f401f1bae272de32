/*
 * Holds a box of voxels and keeps the meshes of its chunks in step with them. The setters write a
 * voxel and queue the chunks it touches; UpdateMe later lets UpdateChunks mesh the queued entries
 * through generate. GetChunkReferences comes before this work: it finds the chunk objects by name
 * or has CreateChunks build them. ParentVolume supplies the voxel size, chunk sizes and collision
 * settings, so position lookups and chunk work depend on it. The voxels are stored in compressed
 * form in bserializedVoxels and restored from there after reading.
 */
#include "voxel/Frame.h"
#include "core/foundation/GameRules.h"
#include "core/foundation/Singleton.h"
#include "engine/base/Text.h"
#include "engine/physics/MeshCollider.h"
#include "engine/world/App.h"
#include "voxel/Chunk.h"
#include "voxel/Helper.h"
#include "voxel/Volume.h"

namespace tarnwick
{

void Frame::Describe(TypeOf<Frame>& type)
{
    type.Field("ChunkTemplate", &Frame::ChunkTemplate);
    type.Field("ParentVolume", &Frame::ParentVolume);
    type.Field("Voxels", &Frame::Voxels).RunTimeOnly();
    type.Field("XSize", &Frame::XSize).Range(1, 512);
    type.Field("YSize", &Frame::YSize).Range(1, 512);
    type.Field("ZSize", &Frame::ZSize).Range(1, 512);
    type.Field("bserializedVoxels", &Frame::bserializedVoxels);
    type.AfterReading(&Frame::OnAfterDeserialize);
}

// Reading and positions.

std::optional<Voxel> Frame::GetVoxelAtArrayPosition(int x, int y, int z) const
{
    const VoxelGrid grid = Grid();
    return grid.Contains(x, y, z) ? std::optional(grid.At(x, y, z)) : std::nullopt;
}

std::optional<Voxel> Frame::GetVoxelAtArrayPosition(int index) const
{
    return index >= 0 && static_cast<size_t>(index) < Voxels.size() ? std::optional(Voxels[static_cast<size_t>(index)])
                                                                    : std::nullopt;
}

std::optional<Voxel> Frame::GetVoxelAtLocalPosition(const Vector3& local) const
{
    return GetVoxelAtArrayPosition(GetVoxelArrayPositionFromLocalPos(local));
}

std::optional<Voxel> Frame::GetVoxelAtWorldPosition(const Vector3& world) const
{
    return GetVoxelAtArrayPosition(GetVoxelArrayPosition(world));
}

CubelithPoint Frame::GetVoxelArrayPosition(const Vector3& world) const
{
    return GetVoxelArrayPositionFromLocalPos(Self().PointToLocal(world));
}

CubelithPoint Frame::GetVoxelArrayPositionFromLocalPos(const Vector3& local) const
{
    return CubelithPoint(local / ParentVolume->VoxelSize);
}

Vector3 Frame::GetLocalPostion(int x, int y, int z) const
{
    const float size = ParentVolume->VoxelSize;
    // The half voxel leads to the centre: with a VoxelSize of 0.5, x = 3 gives 1.5 + 0.25 = 1.75,
    // which converts back to voxel 3.
    return CubelithPoint(x, y, z).ToVector3() * size + Vector3::One() * (size / 2);
}

bool Frame::IsLocalPositionInBounds(const Vector3& local) const
{
    const Vector3 edge = Size().ToVector3() * ParentVolume->VoxelSize;
    return std::abs(local.X) <= edge.X && std::abs(local.Y) <= edge.Y && std::abs(local.Z) <= edge.Z;
}

// Writing.

void Frame::SetVoxelAtArrayPosition(int x, int y, int z, const Voxel& voxel)
{
    if (!Grid().Contains(x, y, z))
        return;
    Voxel& old = Voxels.Own()[static_cast<size_t>(GetArrayIndex(x, y, z))];
    const Voxel before = old;
    old = voxel;
    // Alpha is left out, so a change in alpha alone is stored without a new mesh.
    const bool looksOther =
        before.Color.R != voxel.Color.R || before.Color.G != voxel.Color.G || before.Color.B != voxel.Color.B;
    // A change from or to active alters the mesh. Between two active voxels, colour and value
    // count; between two that are not active nothing is queued, though the new voxel is stored.
    if (before.Active() != voxel.Active() || (before.Active() && (looksOther || before.Value != voxel.Value)))
        queueAround(x, y, z);
}

void Frame::SetVoxelStateAtArrayPosition(int x, int y, int z, VoxelState state)
{
    if (!Grid().Contains(x, y, z))
        return;
    Voxel& voxel = Voxels.Own()[static_cast<size_t>(GetArrayIndex(x, y, z))];
    // Any change of state queues here, even one between two states that are not active.
    if (std::exchange(voxel.State, state) != state)
        queueAround(x, y, z);
}

Vector3 Frame::SetVoxelAtWorldPosition(const Vector3& world, const Voxel& voxel)
{
    const CubelithPoint at = GetVoxelArrayPosition(world);
    SetVoxelAtArrayPosition(at, voxel);
    return at.ToVector3();
}

Vector3 Frame::SetVoxelStateAtWorldPosition(const Vector3& world, VoxelState state)
{
    const CubelithPoint at = GetVoxelArrayPosition(world);
    SetVoxelStateAtArrayPosition(at, state);
    return at.ToVector3();
}

// Chunks.

bool Frame::mayHaveChunks() const { return !(ParentVolume->RuntimOnlyMesh && App::Current().Settings.IsEditing); }

// Chunks are numbered with z running fastest, unlike voxels, where x does. With 2 * 3 * 4 chunks,
// cell (1, 2, 3) is at (1 * 3 + 2) * 4 + 3 = 23, the last one.
Chunk* Frame::chunkAt(const CubelithPoint& cell) const
{
    // There are fewer chunks if sizes have changed and CreateChunks has not been called yet.
    const size_t index = static_cast<size_t>((cell.X * _cells.Y + cell.Y) * _cells.Z + cell.Z);
    return index < _chunks.size() ? _chunks[index].Get() : nullptr;
}

void Frame::addChunkToUpdateList(const CubelithPoint& cell)
{
    Chunk* chunk = chunkAt(cell);
    // IsUpdated is true while the chunk waits in the queue, which keeps it from being added twice.
    // The flag is cleared in generate.
    if (chunk && !std::exchange(chunk->IsUpdated, true))
        _chunksToUpdate.push_back(cell);
}

void Frame::queueAround(int x, int y, int z)
{
    // Nothing to do if all chunks are queued already. That is common: hits and fires change many voxels at a time, and
    // most body parts have a single chunk.
    if (!GetChunkReferences() || _chunksToUpdate.size() == _chunks.size())
        return;
    const CubelithPoint at(x, y, z),
        size = Size(), chunk(ParentVolume->XChunkSize, ParentVolume->YChunkSize, ParentVolume->ZChunkSize);
    const CubelithPoint cell(x / chunk.X, y / chunk.Y, z / chunk.Z);
    addChunkToUpdateList(cell);
    // A voxel on the face of its chunk also borders the next one, whose mesh has to follow. With
    // chunks of 16 in a frame of 32, x = 16 lies in cell 1 at 0, so cell 0 is queued too; x = 31
    // is at the frame's edge and has no neighbour there.
    for (int axis = 0; axis < 3; ++axis)
    {
        CubelithPoint neighbour = cell;
        const int within = at[axis] - cell[axis] * chunk[axis];
        // The index is put back because a chunk one voxel thick takes both branches.
        if (within == 0 && at[axis] > 0)
            --neighbour[axis], addChunkToUpdateList(neighbour), ++neighbour[axis];
        if (within == chunk[axis] - 1 && at[axis] + 1 < size[axis])
            ++neighbour[axis], addChunkToUpdateList(neighbour);
    }
}

// Queues just the chunk that contains the voxel. Unlike queueAround, it leaves out neighbours,
// even for a voxel on the chunk's face.
void Frame::SetChunkAtVoxelPositionDirty(int x, int y, int z)
{
    if (Grid().Contains(x, y, z) && GetChunkReferences())
        addChunkToUpdateList(
            {x / ParentVolume->XChunkSize, y / ParentVolume->YChunkSize, z / ParentVolume->ZChunkSize});
}

void Frame::UpdateAllChunksNextFrame()
{
    // This may call CreateChunks, which can call this method again. The recursion ends there,
    // because _chunks is filled by then, and the loop below adds no chunk twice.
    if (!GetChunkReferences())
        return;
    for (int i = 0; i < _cells.X; ++i)
        for (int j = 0; j < _cells.Y; ++j)
            for (int k = 0; k < _cells.Z; ++k)
                addChunkToUpdateList({i, j, k});
}

void Frame::UpdateAllChunks()
{
    if (!ParentVolume)
        return;
    // In the tools, a volume with RuntimOnlyMesh keeps no chunks, so existing ones are removed.
    if (!mayHaveChunks())
        destroyChunks();
    else if (!Voxels.empty() && GetChunkReferences())
    {
        _chunksToUpdate.clear(); // the loop meshes the queued chunks as well
        for (int i = 0; i < _cells.X; ++i)
            for (int j = 0; j < _cells.Y; ++j)
                for (int k = 0; k < _cells.Z; ++k)
                    generate({i, j, k});
    }
}

namespace
{
bool mayUpdateMeshes()
{
    const GameRules* rules = Above<GameRules>();
    return !rules || rules->ShouldUpdateVoxelMeshes();
}
} // namespace

void Frame::UpdateChunks()
{
    // Returning here keeps the queue for a later call. GetChunkReferences comes last because it
    // can create objects.
    if (_chunksToUpdate.empty() || !mayUpdateMeshes() || !ParentVolume || !mayHaveChunks() || Voxels.empty() ||
        !GetChunkReferences())
        return;
    // Each entry is copied, since an addition to the queue can move the vector's memory.
    for (size_t i = 0; i < _chunksToUpdate.size(); ++i) // the queue can grow during this loop
        generate(CubelithPoint(_chunksToUpdate[i]));
    _chunksToUpdate.clear();
    _lastChunkUpdateTime = Time().RealNow();
}

void Frame::UpdateMe()
{
    // With a wait of 0.5 and the last update at 10.0, the next one may run from 10.5. The default
    // of -1 means no wait.
    if (_minWaitBetweenChunkUpdates <= 0 || Time().RealNow() >= _lastChunkUpdateTime + _minWaitBetweenChunkUpdates)
        UpdateChunks();
}

void Frame::SkipAheadToNextMinWaitBetweenchunks()
{
    // Time 0 puts the last update so far back that the next UpdateMe no longer waits, once the
    // real clock has passed the minimum.
    if (_minWaitBetweenChunkUpdates > 0)
        _lastChunkUpdateTime = 0;
}

void Frame::generate(const CubelithPoint& cell)
{
    Chunk* chunk = chunkAt(cell);
    if (!chunk)
        return;
    const Volume& volume = *ParentVolume;
    const CubelithPoint offset(cell.X * volume.XChunkSize, cell.Y * volume.YChunkSize, cell.Z * volume.ZChunkSize);
    // The last chunk along an axis gets what is left: for a size of 40 and chunks of 16, the one
    // at offset 32 is 8 voxels wide.
    const CubelithPoint size(std::min(volume.XChunkSize, XSize - offset.X),
                             std::min(volume.YChunkSize, YSize - offset.Y),
                             std::min(volume.ZChunkSize, ZSize - offset.Z));
    // Made gives a slot or null. An empty slot is filled on first use, so chunks meshed later get
    // the same object.
    std::shared_ptr<MadeChunks>* made = Voxels.Made();
    if (made && !*made)
        *made = std::make_shared<MadeChunks>();
    // Cleared before meshing, so that a change made meanwhile can queue the chunk again.
    chunk->IsUpdated = false;
    chunk->GenerateMesh(volume,
                        {Grid(), offset, size, volume.VoxelSize, volume.OverlapAmount, volume.SelfShadingIntensity},
                        made ? made->get() : nullptr);
}

bool Frame::GetChunkReferences()
{
    if (!_chunks.empty())
        return true;
    if (!IsAlive())
    {
        TheLog().Message("Trying to get chunk reference, but the object was destroyed.");
        return false;
    }
    if (!ParentVolume && Self().Parent())
        ParentVolume = Self().Parent()->Find<Volume>();
    if (!ParentVolume)
    {
        TheLog().Message("Trying to get chunk reference, but the parent volume is null.");
        return false;
    }
    if (!mayHaveChunks())
        return false;
    const Volume& volume = *ParentVolume;
    // Rounds up, so a remainder gets its own chunk: 40 voxels in chunks of 16 give 55 / 16 = 3.
    auto cells = [](int size, int chunk) { return (size + chunk - 1) / chunk; };
    _cells = {cells(XSize, volume.XChunkSize), cells(YSize, volume.YChunkSize), cells(ZSize, volume.ZChunkSize)};
    Object* parent = chunksObject();
    for (int i = 0; i < _cells.X; ++i)
        for (int j = 0; j < _cells.Y; ++j)
            for (int k = 0; k < _cells.Z; ++k)
            {
                // CreateChunks gives the objects these names, so the two formats must stay the
                // same.
                Object* object = parent ? parent->ChildNamed(Format("Chunk ({0},{1},{2})", i, j, k)) : Found<Object>();
                Chunk* chunk = object ? object->Find<Chunk>() : Found<Chunk>();
                // One missing chunk means building all of them anew, since a gap would shift the
                // indexes used by chunkAt.
                if (!chunk)
                {
                    _chunks.clear();
                    CreateChunks();
                    return !_chunks.empty();
                }
                _chunks.push_back(chunk);
            }
    return true;
}

void Frame::destroyChunks()
{
    _chunks.clear();
    _chunksToUpdate.clear();
    if (Object* parent = chunksObject())
        for (int i = parent->ChildCount(); i-- > 0;)
            if (parent->Child(i).Find<Chunk>())
                parent->Child(i).DestroyNow();
}

void Frame::CreateChunks()
{
    if (!ParentVolume || !mayHaveChunks() || Voxels.empty())
        return;
    destroyChunks();
    World& world = App::Current().World;
    const Volume& volume = *ParentVolume;
    Object* parent = chunksObject();
    if (!parent)
        parent = &world.Create("Chunks", &Self());
    _cells = {};
    // The order of these loops has to match the index in chunkAt.
    for (int x = 0, i = 0; x < XSize; x += volume.XChunkSize, ++i)
        for (int y = 0, j = 0; y < YSize; y += volume.YChunkSize, ++j)
            for (int z = 0, k = 0; z < ZSize; z += volume.ZChunkSize, ++k)
            {
                Object& object =
                    ChunkTemplate ? world.Instantiate(*ChunkTemplate, Placement(*parent)) : world.Create("", parent);
                object.Name = Format("Chunk ({0},{1},{2})", i, j, k);
                object.SetLayerBelow(volume.ChunkLayer);
                object.SetLocalPosition(CubelithPoint(x, y, z).ToVector3() * volume.VoxelSize);
                MeshRenderer* renderer = object.Find<MeshRenderer>();
                if (!renderer)
                    renderer = &object.Add<MeshRenderer>();
                renderer->CastsShadows = volume.CastShadows;
                renderer->ReceivesShadows = volume.ReceiveShadows;
                Chunk* chunk = object.Find<Chunk>();
                _chunks.push_back(chunk ? chunk : &object.Add<Chunk>());
                _cells = {i + 1, j + 1, k + 1};
            }
    GenerateMeshColliders();
    // GenerateMeshColliders queues nothing when the collision mode is None, so meshing is
    // requested here in either case. In the tools it happens at once.
    if (App::Current().Settings.IsEditing)
        UpdateAllChunks();
    else
        UpdateAllChunksNextFrame();
}

void Frame::GenerateMeshColliders()
{
    const Volume& volume = *ParentVolume;
    if (volume.CollisionMode == CollisionMode::None)
        return DestroyMeshColliders();
    if (Object* parent = chunksObject())
        for (Object* object : parent->Children())
        {
            MeshCollider* collider = object->Find<MeshCollider>();
            if (!collider)
                collider = &object->Add<MeshCollider>();
            collider->SetConvex(volume.CollisionMode == CollisionMode::MeshColliderConvex);
            collider->SetTrigger(volume.CollisionTrigger);
            collider->Friction = volume.PhysicMaterial.Friction;
            collider->Bounce = volume.PhysicMaterial.Bounce;
        }
    UpdateAllChunksNextFrame();
}

void Frame::DestroyMeshColliders()
{
    if (Object* parent = chunksObject())
        for (Object* object : parent->Children())
            if (MeshCollider* collider = object->Find<MeshCollider>())
                collider->DestroyNow();
}

void Frame::RefreshMaterial()
{
    if (Object* parent = chunksObject())
        for (Object* object : parent->Children())
            if (Chunk* chunk = object->Find<Chunk>())
                chunk->RefreshMaterial(*ParentVolume);
}

void Frame::UpdatePivot()
{
    if (Object* parent = chunksObject())
        parent->SetLocalPosition(-ParentVolume->Pivot);
}

// The whole frame.

void Frame::GenerateBasic(FillMode fillMode)
{
    const Colour32 colour = ParentVolume->PaletteColors[0].Bytes();
    std::vector<Voxel>& voxels = Voxels.Own();
    voxels.assign(static_cast<size_t>(XSize * YSize * ZSize), {VoxelState::Inactive, Voxel::UsualValue, colour});
    // BaseOnly fills the layer y = 0. In a frame of 4 * 3 * 2, index 12 is (0, 0, 1) and becomes
    // active, while index 5 is (1, 1, 0) and does not.
    for (int i = 0; i < static_cast<int>(voxels.size()); ++i)
        if (fillMode == FillMode::AllVoxels || (fillMode == FillMode::BaseOnly && GetVoxelArrayPosition(i).Y == 0))
            voxels[static_cast<size_t>(i)].State = VoxelState::Active;
    SaveForSerialize();
}

void Frame::GenerateNewFrame()
{
    ParentVolume = Self().Parent()->Find<Volume>();
    Voxels.Own().assign(static_cast<size_t>(XSize * YSize * ZSize), {VoxelState::Inactive, Voxel::UsualValue, {}});
    SaveForSerialize();
}

void Frame::GenerateNewFrame(const Frame& source)
{
    ParentVolume = Self().Parent()->Find<Volume>();
    Voxels.Own().assign(static_cast<size_t>(XSize * YSize * ZSize), {});
    // This frame's size stands for both lists, so the source must have the same one.
    Helper::CopyVoxelsInBox(source.Voxels, Voxels.Own(), Size(), Size(), false);
    // Comes after Voxels is filled, because CreateChunks gives up on an empty list.
    CreateChunks();
    SaveForSerialize();
}

void Frame::Rebuild()
{
    // Inactive voxels stay as they are, so only hidden ones return. The list is written directly,
    // hence the update of all chunks below.
    for (Voxel& voxel : Voxels.Own())
        if (voxel.State == VoxelState::Hidden)
            voxel.State = VoxelState::Active;
    UpdateAllChunksNextFrame();
}

void Frame::scroll(int axis, int amount)
{
    const int length = Size()[axis];
    std::vector<Voxel>& voxels = Voxels.Own();
    // A copy is needed, because targets overwrite voxels that have not been read yet.
    const std::vector<Voxel> before = voxels;
    for (int i = 0; i < static_cast<int>(voxels.size()); ++i)
    {
        CubelithPoint to = GetVoxelArrayPosition(i);
        // The remainder can be negative, so the length is added and the remainder taken again: for
        // length 8, 1 - 3 = -2 becomes 6.
        to[axis] = ((to[axis] + amount) % length + length) % length;
        voxels[static_cast<size_t>(GetArrayIndex(to))] = before[static_cast<size_t>(i)];
    }
    UpdateAllChunks();
    SaveForSerialize();
}

// Storage and lifecycle.

void Frame::SaveForSerialize()
{
    if (!App::Current().Settings.IsEditing)
        return;
    if (Voxels.empty())
        return TheLog().Error("Voxels are null upon saving!");
    auto stored = std::make_shared<StoredVoxels>();
    stored->Stream = ToCompressedByteArray();
    bserializedVoxels = std::move(stored);
}

void Frame::OnAfterDeserialize()
{
    if (!bserializedVoxels || bserializedVoxels->Stream.empty())
        return;
    try
    {
        // If the stream cannot be restored, Voxels keeps its earlier content, as it is assigned
        // only after Restore succeeds.
        FromCompressedByteArray(bserializedVoxels->Stream);
    }
    catch (const std::exception& error)
    {
        TheLog().Error(error.what());
        TheLog().Error("Couldn't deserialise something");
    }
}

void Frame::OnCreated()
{
    if (Object* parent = Self().Parent())
        if (Volume* volume = parent->Find<Volume>())
            ParentVolume = volume;
    // For such a volume, play builds the meshes right away, while the tools remove leftover
    // chunks.
    if (ParentVolume && ParentVolume->RuntimOnlyMesh)
        UpdateAllChunks();
}

void Frame::OnStarted()
{
    if (App::Current().Settings.IsEditing && ParentVolume && !ParentVolume->RuntimOnlyMesh)
        GetChunkReferences();
}

} // namespace tarnwick
