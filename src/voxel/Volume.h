#pragma once
#include "engine/base/Bounds.h"
#include "engine/describe/TypeOf.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Material.h"
#include "voxel/Batch.h"
#include "voxel/Frame.h"
#include "voxel/meshing/MeshGenerator.h"
#include <array>

namespace tarnwick
{

enum class CollisionMode : int32_t
{
    None,
    MeshColliderConvex,
    MeshColliderConcave
};

/// How an explosion compares a voxel's value with its filter.
enum class ExplodeValueFilterOperation : int32_t
{
    LessThan,
    LessThanOrEqualTo,
    EqualTo,
    GreaterThanOrEqualTo,
    GreaterThan
};

/// Friction and bounce of chunk colliders.
struct PhysicMaterial
{
    float Friction = 0.6f;
    float Bounce = 0;
    static void Describe(TypeOf<PhysicMaterial>& type);
};

/// An object made of voxels: a body part, a weapon, a prop. It has one or more frames, and shows one at a time. Each
/// frame contains voxels and the chunks that draw them.
///
///   Volume           components Volume; children "Hitbox" (a box around all of it) and
///     Frame 1        one for each frame, at -Pivot
///       Chunks
///         Chunk (0,0,0)   …
///
/// To change voxels, use GetCurrentFrame(), or the functions of the same names here.
class Volume : public Component
{
public:
    Ref<Object> FrameTemplate;
    int XChunkSize = 16, YChunkSize = 16, ZChunkSize = 16;
    int XSize = 32, YSize = 32, ZSize = 32;
    /// In the object's own units, before its scale is applied.
    float VoxelSize = 0.1f;
    /// How far each face extends beyond its edges. Hides the seams between parts.
    float OverlapAmount = 0;
    /// Position of the object's origin in the grid, in the object's own units.
    Vector3 Pivot;
    int CurrentFrame = 0;
    std::vector<Ref<Frame>> Frames;
    Ref<BoxCollider> Hitbox;
    tarnwick::MeshingMode MeshingMode = tarnwick::MeshingMode::Greedy;
    std::shared_ptr<tarnwick::Material> Material;
    tarnwick::PhysicMaterial PhysicMaterial;
    bool CollisionTrigger = false;
    tarnwick::CollisionMode CollisionMode = tarnwick::CollisionMode::None;
    float SelfShadingIntensity = 0.2f;
    bool CastShadows = true, ReceiveShadows = true;
    int ChunkLayer = 0;
    /// GenerateBasic fills with the first colour.
    std::array<Colour, 25> PaletteColors;
    /// Chunk objects and their meshes are created at runtime and not saved with templates.
    bool RuntimOnlyMesh = false;

    Volume() { PaletteColors.fill(Colour::Clear()); }
    static void Describe(TypeOf<Volume>& type);

    // Frames.
    int NumFrames() const { return static_cast<int>(Frames.size()); }
    /// Throws if there is no frame with the index CurrentFrame.
    Frame& GetCurrentFrame() const;
    void ChangeFrame();
    /// Does nothing if there is no such frame.
    void SetFrame(int frame);
    void NextFrame();
    void PrevFrame();
    void AddFrame(int where);
    void DeleteFrame();
    void MoveFrameRight();
    void MoveFrameLeft();
    void UpdateFrameNames();
    void GenerateBasic(FillMode fillMode);
    /// Restores all hidden voxels.
    void Rebuild();
    void RotateX();
    void RotateY();
    void RotateZ();
    void ScrollX(int amount, bool allFrames);
    void ScrollY(int amount, bool allFrames);
    void ScrollZ(int amount, bool allFrames);
    void SaveForSerialize();

    // Shape and appearance.
    void UpdatePivot();
    void UpdateBoxCollider();
    void CreateChunks();
    void ChangeCollisionMode(tarnwick::CollisionMode mode);
    /// Applies the current Material to the chunks of the current frame.
    void RefreshMaterial();

    // The current frame's operations; see Frame.
    std::optional<Voxel> GetVoxelAtWorldPosition(const Vector3& world) const
    {
        return GetCurrentFrame().GetVoxelAtWorldPosition(world);
    }
    std::optional<Voxel> GetVoxelAtArrayPosition(int x, int y, int z) const
    {
        return GetCurrentFrame().GetVoxelAtArrayPosition(x, y, z);
    }
    Vector3 SetVoxelAtWorldPosition(const Vector3& world, const Voxel& voxel)
    {
        return GetCurrentFrame().SetVoxelAtWorldPosition(world, voxel);
    }
    Vector3 SetVoxelStateAtWorldPosition(const Vector3& world, VoxelState state)
    {
        return GetCurrentFrame().SetVoxelStateAtWorldPosition(world, state);
    }
    void SetVoxelAtArrayPosition(const CubelithPoint& at, const Voxel& voxel)
    {
        GetCurrentFrame().SetVoxelAtArrayPosition(at, voxel);
    }
    void SetVoxelAtArrayPosition(int x, int y, int z, const Voxel& voxel)
    {
        GetCurrentFrame().SetVoxelAtArrayPosition(x, y, z, voxel);
    }
    void SetVoxelStateAtArrayPosition(const CubelithPoint& at, VoxelState state)
    {
        GetCurrentFrame().SetVoxelStateAtArrayPosition(at, state);
    }
    void SetVoxelStateAtArrayPosition(int x, int y, int z, VoxelState state)
    {
        GetCurrentFrame().SetVoxelStateAtArrayPosition(x, y, z, state);
    }
    Vector3 GetVoxelPosition(const Vector3& world) const { return GetCurrentFrame().GetVoxelPosition(world); }
    CubelithPoint GetVoxelArrayPosition(const Vector3& world) const
    {
        return GetCurrentFrame().GetVoxelArrayPosition(world);
    }
    Vector3 GetVoxelWorldPosition(int x, int y, int z) const
    {
        return GetCurrentFrame().GetVoxelWorldPosition(x, y, z);
    }
    void UpdateChunks() { GetCurrentFrame().UpdateChunks(); }
    void UpdateAllChunks() { GetCurrentFrame().UpdateAllChunks(); }
    void UpdateAllChunksNextFrame() { GetCurrentFrame().UpdateAllChunksNextFrame(); }

    // Explosions.
    static bool FilterExplosion(int value, int valueFilter, ExplodeValueFilterOperation operation);
    /// Hides and returns the active voxels inside a sphere whose value passes the filter.
    Batch Explode(const Vector3& position, float explosionRadius, int valueFilter = 0,
                  ExplodeValueFilterOperation operation = ExplodeValueFilterOperation::GreaterThanOrEqualTo);
    /// Throws particles for all active voxels, and hides the voxels if `actuallyDestroyVoxels` is set.
    void Destruct(float particleVelocity, bool actuallyDestroyVoxels);
    /// Returns a voxel's colour as it looks with the current material.
    Colour32 Tinted(Colour32 colour) const;

    void OnCreated() override;

private:
    void rotate(int axis);
    void scroll(void (Frame::*scroll)(int), int amount, bool allFrames);
    void swapWithNeighbour(int way);
};

} // namespace tarnwick
