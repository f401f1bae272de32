/*
 * Manages the frames of a voxel object, its box collider and its destruction. Changes of the shown
 * frame go through CurrentFrame and ChangeFrame, which leaves one frame object active. Voxels
 * belong to the frames, while the volume holds the common size, so whatever changes the size has
 * to pass it on to each frame and then recreate the chunks. Explode and Destruct collect the
 * voxels they hit in a Batch, with the tint of the material applied, because particles are shown
 * apart from the volume.
 */
#include "voxel/Volume.h"
#include "core/util/StringUtils.h"
#include "engine/world/App.h"
#include "voxel/Helper.h"
#include "voxel/VoxelParticleSystem.h"

namespace tarnwick
{

void PhysicMaterial::Describe(TypeOf<PhysicMaterial>& type)
{
    type.Field("Friction", &PhysicMaterial::Friction).AtLeast(0);
    type.Field("Bounce", &PhysicMaterial::Bounce).Range(0, 1);
}

void Volume::Describe(TypeOf<Volume>& type)
{
    type.Field("FrameTemplate", &Volume::FrameTemplate);
    type.Field("XChunkSize", &Volume::XChunkSize).Range(1, MeshGenerator::LargestBlock);
    type.Field("YChunkSize", &Volume::YChunkSize).Range(1, MeshGenerator::LargestBlock);
    type.Field("ZChunkSize", &Volume::ZChunkSize).Range(1, MeshGenerator::LargestBlock);
    type.Field("XSize", &Volume::XSize).Range(1, 512);
    type.Field("YSize", &Volume::YSize).Range(1, 512);
    type.Field("ZSize", &Volume::ZSize).Range(1, 512);
    type.Field("VoxelSize", &Volume::VoxelSize).AtLeast(0.0001);
    type.Field("OverlapAmount", &Volume::OverlapAmount);
    type.Field("Pivot", &Volume::Pivot);
    type.Field("CurrentFrame", &Volume::CurrentFrame);
    type.Field("Frames", &Volume::Frames);
    type.Field("Hitbox", &Volume::Hitbox);
    type.Field("MeshingMode", &Volume::MeshingMode);
    type.Field("Material", &Volume::Material);
    type.Field("PhysicMaterial", &Volume::PhysicMaterial);
    type.Field("CollisionTrigger", &Volume::CollisionTrigger);
    type.Field("CollisionMode", &Volume::CollisionMode);
    type.Field("SelfShadingIntensity", &Volume::SelfShadingIntensity);
    type.Field("CastShadows", &Volume::CastShadows);
    type.Field("ReceiveShadows", &Volume::ReceiveShadows);
    type.Field("ChunkLayer", &Volume::ChunkLayer).Range(0, 31);
    type.Field("PaletteColors", &Volume::PaletteColors);
    type.Field("RuntimOnlyMesh", &Volume::RuntimOnlyMesh);
}

void Volume::OnCreated()
{
    if (Object* box = Self().ChildNamed("Hitbox"); box && !Hitbox)
        Hitbox = box->Find<BoxCollider>();
    // As many steps as there are frames lead back to the start: with three frames and CurrentFrame
    // 1, the order is 2, 0, 1. A single frame is left alone by NextFrame.
    if (!App::Current().Settings.IsEditing)
        for (int i = 0; i < NumFrames(); ++i) // a full cycle, so that each frame has been active once
            NextFrame();
}

// Frames.

Frame& Volume::GetCurrentFrame() const { return *Frames.at(static_cast<size_t>(CurrentFrame)); }

void Volume::ChangeFrame()
{
    // Hiding them all first means that it does not matter which frame was visible before, even
    // after an insertion or a deletion has shifted the indices.
    for (const Ref<Frame>& frame : Frames)
        frame->Self().SetActive(false);
    GetCurrentFrame().Self().SetActive(true);
}

void Volume::SetFrame(int frame)
{
    if (frame < 0 || frame >= NumFrames())
        return;
    CurrentFrame = frame;
    ChangeFrame();
}

void Volume::NextFrame()
{
    if (NumFrames() > 1)
        SetFrame((CurrentFrame + 1) % NumFrames());
}

void Volume::PrevFrame()
{
    // NumFrames() is added because % keeps the sign of a negative number: from frame 0 of 3, (0 +
    // 3 - 1) % 3 gives 2, while -1 % 3 would give -1.
    if (NumFrames() > 1)
        SetFrame((CurrentFrame + NumFrames() - 1) % NumFrames());
}

// Creates a frame object, inserts it at `where` and shows it. `where` is an index from 0 to
// NumFrames(), the latter to append. The new frame is generated from the one that is current at
// the call, so this has to happen before SetFrame selects the new one.
void Volume::AddFrame(int where)
{
    World& world = App::Current().World;
    Object& object = FrameTemplate ? world.Instantiate(*FrameTemplate, Placement(Self())) : world.Create("", &Self());
    object.Name = "Frame";
    object.SetLayer(Self().Layer());
    object.SetLocalPose(-Pivot, {});
    Frame* frame = object.Find<Frame>();
    // A template may come without a Frame component, and an object created from nothing has none.
    if (!frame)
        frame = &object.Add<Frame>();
    // GenerateNewFrame is not given a size, so the frame's own has to be set first.
    frame->XSize = XSize, frame->YSize = YSize, frame->ZSize = ZSize;
    if (Frames.empty())
        frame->GenerateNewFrame();
    else
        frame->GenerateNewFrame(GetCurrentFrame());
    Frames.insert(Frames.begin() + std::clamp(where, 0, NumFrames()), frame);
    SetFrame(where);
    UpdateFrameNames();
}

void Volume::DeleteFrame()
{
    // The last remaining frame is never deleted, so GetCurrentFrame still has something to return.
    if (NumFrames() < 2)
        return;
    // Has to come before the erasure, since GetCurrentFrame looks the frame up in the list.
    GetCurrentFrame().Self().DestroyNow();
    Frames.erase(Frames.begin() + CurrentFrame);
    // The next frame has moved into the gap and is shown. After the last of three is deleted,
    // min(2, 1) selects the new last one.
    SetFrame(std::min(CurrentFrame, NumFrames() - 1));
    UpdateFrameNames();
}

void Volume::swapWithNeighbour(int way)
{
    const int other = CurrentFrame + way;
    if (other < 0 || other >= NumFrames())
        return;
    // CurrentFrame moves along with the frame, so the same one stays visible and ChangeFrame is
    // not needed. At either end nothing happens; the order does not wrap around.
    std::swap(Frames[static_cast<size_t>(CurrentFrame)], Frames[static_cast<size_t>(other)]);
    CurrentFrame = other;
    UpdateFrameNames();
}

void Volume::MoveFrameRight() { swapWithNeighbour(1); }

void Volume::MoveFrameLeft() { swapWithNeighbour(-1); }

void Volume::UpdateFrameNames()
{
    for (int i = 0; i < NumFrames(); ++i)
        Frames[static_cast<size_t>(i)]->Self().Name = "Frame " + std::to_string(i + 1);
}

void Volume::GenerateBasic(FillMode fillMode)
{
    // The new frame goes to index 0 and is the one filled below. Existing frames are kept and move
    // up by one.
    AddFrame(0);
    Frames[0]->GenerateBasic(fillMode);
    UpdateBoxCollider();
}

void Volume::Rebuild()
{
    for (const Ref<Frame>& frame : Frames)
        frame->Rebuild();
}

// Turns the voxels of all frames, not just the visible one, since they share the volume's size.
// The arrays are turned while the frames still have their old sizes; the new sizes must be in
// place before the chunks are created.
void Volume::rotate(int axis)
{
    using Turn = void (*)(std::vector<Voxel>&, const CubelithPoint&);
    constexpr Turn turns[] = {Helper::RotateVoxelArrayX, Helper::RotateVoxelArrayY, Helper::RotateVoxelArrayZ};
    for (const Ref<Frame>& frame : Frames)
        turns[axis](frame->Voxels.Own(), frame->Size());
    // Swaps Y and Z for axis 0, X and Z for axis 1, X and Y for axis 2. A 32 x 16 x 8 volume
    // turned about z becomes 16 x 32 x 8.
    std::swap(axis == 0 ? YSize : XSize, axis == 2 ? YSize : ZSize);
    for (const Ref<Frame>& frame : Frames)
        frame->XSize = XSize, frame->YSize = YSize, frame->ZSize = ZSize;
    CreateChunks();
    SaveForSerialize();
}

void Volume::RotateX() { rotate(0); }

void Volume::RotateY() { rotate(1); }

void Volume::RotateZ() { rotate(2); }

void Volume::scroll(void (Frame::*scroll)(int), int amount, bool allFrames)
{
    if (!allFrames)
        return (GetCurrentFrame().*scroll)(amount);
    for (const Ref<Frame>& frame : Frames)
        ((*frame).*scroll)(amount);
}

void Volume::ScrollX(int amount, bool allFrames) { scroll(&Frame::ScrollX, amount, allFrames); }

void Volume::ScrollY(int amount, bool allFrames) { scroll(&Frame::ScrollY, amount, allFrames); }

void Volume::ScrollZ(int amount, bool allFrames) { scroll(&Frame::ScrollZ, amount, allFrames); }

void Volume::SaveForSerialize()
{
    for (const Ref<Frame>& frame : Frames)
        frame->SaveForSerialize();
}

// Shape and appearance.

void Volume::UpdatePivot()
{
    for (const Ref<Frame>& frame : Frames)
        frame->Self().SetLocalPosition(-Pivot);
    UpdateBoxCollider();
}

void Volume::UpdateBoxCollider()
{
    Object* box = Self().ChildNamed("Hitbox");
    if (!Hitbox && box)
        Hitbox = box->Find<BoxCollider>();
    if (!Hitbox)
        return;
    const Vector3 size = CubelithPoint(XSize, YSize, ZSize).ToVector3() * VoxelSize;
    // The box spans the grid from its lower corner, so its centre is half its size: 32 voxels of
    // 0.1 give 3.2 and 1.6. Moving it by -Pivot, like the frames, keeps it around the voxels.
    Hitbox->SetSize(size);
    Hitbox->SetCentre(size / 2);
    Hitbox->Self().SetLocalPosition(-Pivot);
}

void Volume::CreateChunks()
{
    for (const Ref<Frame>& frame : Frames)
        if (frame)
            frame->CreateChunks();
    UpdateBoxCollider();
}

void Volume::ChangeCollisionMode(tarnwick::CollisionMode mode)
{
    // Set before the loop, because GenerateMeshColliders does not receive the mode.
    CollisionMode = mode;
    for (const Ref<Frame>& frame : Frames)
        frame->GenerateMeshColliders();
}

void Volume::RefreshMaterial() { GetCurrentFrame().RefreshMaterial(); }

// Explosions.

bool Volume::FilterExplosion(int value, int valueFilter, ExplodeValueFilterOperation operation)
{
    switch (operation)
    {
    case ExplodeValueFilterOperation::LessThan:
        return value < valueFilter;
    case ExplodeValueFilterOperation::LessThanOrEqualTo:
        return value <= valueFilter;
    case ExplodeValueFilterOperation::EqualTo:
        return value == valueFilter;
    case ExplodeValueFilterOperation::GreaterThanOrEqualTo:
        return value >= valueFilter;
    case ExplodeValueFilterOperation::GreaterThan:
        return value > valueFilter;
    }
    // Reached only by a number outside the enumeration; such a filter lets no voxel pass.
    return false;
}

Colour32 Volume::Tinted(Colour32 colour) const
{
    return Material ? (Colour(colour) * Material->Colour("_Tint")).Bytes() : colour;
}

// Walks a lattice of sample points around `position` in world space and looks up the voxel under
// each one. This works for any rotation of the volume, at the price of meeting the same voxel
// several times.
Batch Volume::Explode(const Vector3& position, float explosionRadius, int valueFilter,
                      ExplodeValueFilterOperation operation)
{
    TheLog().Message(StringUtils::AddColor("Use of Explode!!!", {1, 0, 0}));
    Batch batch{this, {}};
    Frame& frame = GetCurrentFrame();
    // Sample every half voxel, so that no voxel is missed however the volume is rotated.
    const Vector3 scale = Self().WorldScale();
    // The smallest scale decides, as voxels are thinnest along that axis: a size of 0.1 with scale
    // (1, 2, 1) gives 0.05.
    const float step = VoxelSize / 2 * std::min({std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z)});
    // Written as a negation so that NaN is refused as well. A scale of 0 would otherwise lead to a
    // division by zero below.
    if (!(step > 0 && explosionRadius >= 0))
        return batch;
    // Stay within the voxels, so that a huge explosion costs no more than the size of the volume.
    const Bounds voxels =
        Bounds{Vector3::One() * -VoxelSize, frame.Size().ToVector3() * VoxelSize}.Transformed(frame.Self().ToWorld());
    const float reach = explosionRadius / step;
    // Bounds in steps from `position`, the tighter of sphere and volume on each side. If the
    // volume is far outside the sphere, `low` exceeds `high` and the loops do not run.
    const CubelithPoint low(Max((voxels.Min - position) / step, Vector3::One() * -reach)),
        high(Min((voxels.Max - position) / step, Vector3::One() * reach));
    const Matrix toLocal = frame.Self().ToWorld().Inverse();
    for (int x = low.X; x <= high.X; ++x)
        for (int y = low.Y; y <= high.Y; ++y)
            for (int z = low.Z; z <= high.Z; ++z)
            {
                const Vector3 way = CubelithPoint(x, y, z).ToVector3() * step;
                // The loops cover a cuboid; this cuts off its corners.
                if (way.SquaredLength() > explosionRadius * explosionRadius)
                    continue;
                const CubelithPoint at = frame.GetVoxelArrayPositionFromLocalPos(toLocal.Point(position + way));
                const std::optional<Voxel> voxel = frame.GetVoxelAtArrayPosition(at);
                if (!voxel || !voxel->Active() || !FilterExplosion(voxel->Value, valueFilter, operation))
                    continue;
                batch.Voxels.push_back({{voxel->State, voxel->Value, Tinted(voxel->Color)}, at, position + way});
                // Must happen within the loop: the next sample in this voxel then finds it
                // inactive, so it enters the batch only once. The batch entry above keeps the
                // earlier state.
                frame.SetVoxelStateAtArrayPosition(at, VoxelState::Hidden);
            }
    return batch;
}

void Volume::Destruct(float particleVelocity, bool actuallyDestroyVoxels)
{
    Batch batch{this, {}};
    Frame& frame = GetCurrentFrame();
    for (int x = 0; x < XSize; ++x)
        for (int y = 0; y < YSize; ++y)
            for (int z = 0; z < ZSize; ++z)
            {
                std::optional<Voxel> voxel = frame.GetVoxelAtArrayPosition(x, y, z);
                if (!voxel || !voxel->Active())
                    continue;
                voxel->Color = Tinted(voxel->Color);
                // Stored before the voxel is hidden, so the batch holds it as active.
                batch.Voxels.push_back({*voxel, {x, y, z}, frame.GetVoxelWorldPosition(x, y, z)});
                if (actuallyDestroyVoxels)
                    frame.SetVoxelAtArrayPosition(x, y, z, {VoxelState::Hidden, voxel->Value, voxel->Color});
            }
    const Vector3 centre = Position();
    // Particles fly away from the object's origin, which depends on the pivot. With a
    // `particleVelocity` of 5, speeds range from 0 to 10.
    VoxelParticleSystem::SpawnBatch(batch, [&](const Vector3& from)
                                    { return (from - centre).Unit() * Chance().Float(0, 2 * particleVelocity); });
}

} // namespace tarnwick
