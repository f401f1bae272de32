/*
 * Builds the loose pieces of robots from pooled objects. CreateVolumeCopy clears what a piece kept
 * from its last use, copies the layout of the source volume, fills in only the given voxels, takes
 * over the body part's values and finally sets the piece moving. The order matters: sizes and
 * voxels must be in place before the chunks are made, and the chunks must be updated before the
 * body is released. Initialize fills the pool beforehand.
 */
#include "robot/body/SeveredVolumeGenerator.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "presentation/effects/PlaySoundOnHitGround.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

void SeveredVolumeGenerator::Describe(TypeOf<SeveredVolumeGenerator>& type)
{
    type.Field("SeveredPartVelocity", &SeveredVolumeGenerator::SeveredPartVelocity);
    type.Field("SeveredPartSpin", &SeveredVolumeGenerator::SeveredPartSpin);
    type.Field("SeveredBodyPartTemplate", &SeveredVolumeGenerator::SeveredBodyPartTemplate);
    type.Field("EmptyBodyPartTemplate", &SeveredVolumeGenerator::EmptyBodyPartTemplate);
}

void SeveredVolumeGenerator::Initialize()
{
    if (GameModeManager::ShouldDetachBodyParts())
        Start(fillPool());
}

Routine SeveredVolumeGenerator::fillPool()
{
    co_await Seconds(0.5);
    // One piece is created every 0.1 seconds and handed straight back. With a MaxCount of 20, the
    // pool is full after about 0.5 + 20 * 0.1 = 2.5 seconds.
    for (int i = 0; i < SeveredBodyPartTemplate.MaxCount; ++i)
    {
        co_await Seconds(0.1);
        Object& piece = *SeveredBodyPartTemplate.InstantiateNewObject(true);
        piece.SetParent(LevelSpecificWorldRoot::Root());
        SeveredBodyPartTemplate.DestroyObject(piece);
    }
}

SeveredBodyPart& SeveredVolumeGenerator::CreateVolumeCopy(Volume& sourceVolume,
                                                          const std::vector<VoxelAtPosition>& voxels,
                                                          const Vector3& impactDirection)
{
    Object& piece = *SeveredBodyPartTemplate.InstantiateNewObject();
    Volume* copy = nullptr;
    // The loop runs over a copy of the child list because DestroyNow changes the list itself. The
    // first child with a volume is kept.
    for (Object* child : std::vector<Object*>(piece.Children().begin(), piece.Children().end()))
        if (Volume* volume = copy ? nullptr : child->Find<Volume>())
            copy = volume;
        else
            child->DestroyNow(); // limbs that were attached to it in its previous use
    Volume& volume = *Found<Volume>(copy);
    const Object& source = sourceVolume.Self();
    // Removed from the tree and added again, since a new parent signals that the piece has not flown here.
    piece.SetParent(nullptr, Keep::LocalPose);
    piece.SetParent(LevelSpecificWorldRoot::Root(), Keep::LocalPose);
    piece.SetPose(source.Position(), source.Rotation());
    piece.SetLocalScale(source.WorldScale());
    piece.Name = (SeveredBodyPartTemplate.Template ? SeveredBodyPartTemplate.Template->Name : "") + source.Name;
    if (GarbageTarget* garbage = piece.Find<GarbageTarget>())
        garbage->MarkReadyToCollect();

    volume.VoxelSize = sourceVolume.VoxelSize;
    volume.XSize = sourceVolume.XSize, volume.YSize = sourceVolume.YSize, volume.ZSize = sourceVolume.ZSize;
    volume.Pivot = sourceVolume.Pivot;
    volume.Material = sourceVolume.Material;
    volume.CollisionMode = sourceVolume.CollisionMode;
    const Frame& from = sourceVolume.GetCurrentFrame();
    Frame& frame = volume.GetCurrentFrame();
    frame.XSize = from.XSize, frame.YSize = from.YSize, frame.ZSize = from.ZSize;
    // Starts with empty voxels in an array as long as the source's, so that the indices match and
    // nothing remains from the piece's previous use.
    frame.Voxels.Own().assign(from.Voxels.size(), {});
    frame.Self().SetLocalPosition(from.Self().LocalPosition());
    if (volume.Hitbox && sourceVolume.Hitbox)
    {
        Object& box = volume.Hitbox->Self();
        box.SetActive(sourceVolume.Hitbox->Self().IsActiveSelf());
        box.SetLayer(sourceVolume.Hitbox->Self().Layer());
        volume.Hitbox->SetEnabled(sourceVolume.Hitbox->IsEnabled());
    }
    for (const VoxelAtPosition& voxel : voxels)
        frame.Voxels.Own()[static_cast<size_t>(frame.GetArrayIndex(voxel.ArrayPosition))] = voxel.Voxel;
    volume.CreateChunks();

    SeveredBodyPart& severed = *piece.Find<SeveredBodyPart>();
    MechBodyPart* part = volume.Find<MechBodyPart>();
    severed.RootBodyPart = part;
    // Both sides need a MechBodyPart for its values to be copied. The eyes are put out here,
    // before UpdateChunks, so that the piece does not appear with living eyes.
    if (const MechBodyPart* old = sourceVolume.Find<MechBodyPart>(); part && old)
    {
        part->copyValuesFromOldBodyPart(*old);
        if (const ReplaceVoxelColorOnDeath* eyes = old->Find<ReplaceVoxelColorOnDeath>())
            eyes->PutOutIn(volume);
    }
    frame.UpdateChunks(); // visible immediately, and solid before it falls

    RigidBody& body = *piece.Find<RigidBody>();
    body.SetKinematic(false);
    constexpr float upwards = 7;
    const bool rests = _isImpactVelocityCancelled;
    // With an impact direction of (1, 0, 0) and the default velocity of 4, the piece starts at (4,
    // 7, 0). The upward part does not depend on the blow.
    body.SetVelocity(rests ? Vector3() : impactDirection * SeveredPartVelocity + Vector3::Up() * upwards);
    // It tumbles forwards, like anything that is hit above its centre. The random part makes shards fly apart.
    const Vector3 spin = Cross(Vector3::Up(), impactDirection) + Chance().InUnitSphere() * 1.5f;
    // For an impact along (1, 0, 0), the cross product is (0, 0, -1), which the default spin turns
    // into 6 radians per second; the random part adds up to 1.5 * 6 = 9. A vertical blow has a
    // cross product of zero and leaves only the random part.
    body.SetAngularVelocity(rests ? Vector3() : spin * SeveredPartSpin);
    if (PlaySoundOnHitGround* sound = piece.Find<PlaySoundOnHitGround>())
        sound->SetClip("BodyPartsHitGround");
    return severed;
}

MechBodyPart& SeveredVolumeGenerator::CreateEmptyBodyPart(Object& parent)
{
    // The template is dereferenced without a check, so it must be set before a repair asks for a
    // part.
    return App::Current().World.Instantiate(*EmptyBodyPartTemplate, Placement(parent));
}

} // namespace tarnwick
