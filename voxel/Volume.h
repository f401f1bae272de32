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

/// How chunk colliders rub and bounce.
struct PhysicMaterial
{
    float Friction = 0.6f;
    float Bounce = 0;
    static void Describe(TypeOf<PhysicMaterial>& type);
};

/// A thing made of voxels: a body part, a weapon, a prop. It has one frame or more, of which one is shown; each frame
/// holds voxels and the chunks that draw them.
///
///   Volume           components Volume; children "Hitbox" (a box around it all) and
///     Frame 1        one for each frame, at -Pivot
///       Chunks
///         Chunk (0,0,0)   …
///
/// To change voxels use GetCurrentFrame(), or the calls of the same names here.
class Volume : public Component
{
public:
    Ref<Object> FrameTemplate;
    int XChunkSize = 16, YChunkSize = 16, ZChunkSize = 16;
    int XSize = 32, YSize = 32, ZSize = 32;
    /// In the object's own units: its scale counts on top.
    float VoxelSize = 0.1f;
    /// Faces reach so much further; hides the seams between parts.
    float OverlapAmount = 0;
    /// What the object's origin is in the grid, in its own units.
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
    /// The first is what GenerateBasic fills with.
    std::array<Colour, 25> PaletteColors;
    /// Chunk objects and their meshes are made when the game runs, not kept with templates.
    bool RuntimOnlyMesh = false;

    Volume() { PaletteColors.fill(Colour::Clear()); }
    static void Describe(TypeOf<Volume>& type);

    // Frames.
    int NumFrames() const { return static_cast<int>(Frames.size()); }
    /// Throws when CurrentFrame names none.
    Frame& GetCurrentFrame() const;
    void ChangeFrame();
    /// Nothing happens when there is no such frame.
    void SetFrame(int frame);
    void NextFrame();
    void PrevFrame();
    void AddFrame(int where);
    void DeleteFrame();
    void MoveFrameRight();
    void MoveFrameLeft();
    void UpdateFrameNames();
    void GenerateBasic(FillMode fillMode);
    /// Brings back all that was hidden.
    void Rebuild();
    void RotateX();
    void RotateY();
    void RotateZ();
    void ScrollX(int amount, bool allFrames);
    void ScrollY(int amount, bool allFrames);
    void ScrollZ(int amount, bool allFrames);
    void SaveForSerialize();

    // Shape and look.
    void UpdatePivot();
    void UpdateBoxCollider();
    void CreateChunks();
    void ChangeCollisionMode(tarnwick::CollisionMode mode);
    /// Gives the chunks of the current frame the present Material.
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

    // Blowing it up.
    static bool FilterExplosion(int value, int valueFilter, ExplodeValueFilterOperation operation);
    /// Hides the active voxels inside a sphere whose value passes the filter, and returns them.
    Batch Explode(const Vector3& position, float explosionRadius, int valueFilter = 0,
                  ExplodeValueFilterOperation operation = ExplodeValueFilterOperation::GreaterThanOrEqualTo);
    /// Throws particles for all active voxels; hides them too if asked to.
    void Destruct(float particleVelocity, bool actuallyDestroyVoxels);
    /// A voxel's colour as it looks under the present material.
    Colour32 Tinted(Colour32 colour) const;

    void OnCreated() override;

private:
    void rotate(int axis);
    void scroll(void (Frame::*scroll)(int), int amount, bool allFrames);
    void swapWithNeighbour(int way);
};

} // namespace tarnwick
