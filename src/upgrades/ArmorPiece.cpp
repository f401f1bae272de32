/*
 * Takes a piece of armour from fitting to shattering. Initialize ties it to a body part and an
 * owner and sets its size, either from the part's own transform or by stretching it from the
 * volume it was modelled on. A hit enters through DestroyArmorPieceAndAllOfSameType, which updates
 * the run and spreads to related pieces, while DestroyArmorPiece does the actual breaking.
 * Initialize has to run first, because breaking reports back to the part and owner stored there.
 */
#include "upgrades/ArmorPiece.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "presentation/effects/DestroyAfterWait.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/character/Character.h"
#include "upgrades/ArmorManager.h"
#include "voxel/Volume.h"

namespace tarnwick
{

void ArmorPiece::Describe(TypeOf<ArmorPiece>& type)
{
    type.Field("MatchTypeAndScaleToBodyPart", &ArmorPiece::MatchTypeAndScaleToBodyPart);
    type.Field("ShieldingBodyPart", &ArmorPiece::ShieldingBodyPart);
    type.Field("ProtectParent", &ArmorPiece::ProtectParent);
    type.Field("DestroyOthersOfSameType", &ArmorPiece::DestroyOthersOfSameType);
    type.Field("PiecesToDetach", &ArmorPiece::PiecesToDetach);
    type.Field("MadeFor", &ArmorPiece::MadeFor);
}

void ArmorPiece::Initialize(BaseBodyPart& mechBodyPart, Character& owner)
{
    _mechBodyPart = mechBodyPart;
    _owner = owner;
    _hasBeenDestroyed = false;
    for (Object* plate : PiecesToDetach)
        if (Collider* collider = plate ? plate->FindBelow<Collider>(Look::Everywhere) : Found<Collider>())
        {
            // While the piece is worn, its plates do not collide. They are made solid in advance,
            // so that DestroyArmorPiece only has to enable the collider.
            collider->SetTrigger(false);
            collider->SetEnabled(false);
        }
    if (MatchTypeAndScaleToBodyPart)
    {
        ShieldingBodyPart = mechBodyPart.PartType;
        Self().SetPose(mechBodyPart.Position(), mechBodyPart.Rotation());
        // The margin is added, not multiplied: a scale of 1 becomes 1.2 and a scale of 2 becomes
        // 2.2.
        Self().SetLocalScale(mechBodyPart.Self().LocalScale() + Vector3::One() * 0.2f);
    }
    else if (const Volume* part = mechBodyPart.Find<Volume>(); part && MadeFor)
        fitTo(*part);
    _destroySameTypeOnlyIfSharesParent = mechBodyPart.RequireSameParentForArmorShatterCascade;
}

void ArmorPiece::fitTo(const Volume& part)
{
    // Position and size of a volume, relative to the joint.
    auto boxOf = [](const Volume& volume)
    {
        // The X scale stands for all three axes, so the volumes must be scaled uniformly.
        const float scale = volume.Self().LocalScale().X;
        const Vector3 size = CubelithPoint(volume.XSize, volume.YSize, volume.ZSize).ToVector3() * volume.VoxelSize;
        return std::pair(volume.Self().LocalPosition() - volume.Pivot * scale, size * scale);
    };
    const auto [drawnCorner, drawnSize] = boxOf(*MadeFor);
    const auto [corner, size] = boxOf(part);
    Vector3 stretch, shift;
    for (int axis = 0; axis < 3; ++axis)
    {
        // Maps the drawn box onto the real one. With a drawn corner at 1 and size 2, and a part
        // with its corner at 2 and size 3, the stretch is 1.5 and the shift 0.5, so the drawn
        // edges 1 and 3 land on 2 and 5. The drawn size must not be zero on any axis.
        stretch[axis] = size[axis] / drawnSize[axis];
        shift[axis] = corner[axis] - drawnCorner[axis] * stretch[axis];
    }
    Self().SetLocalScale(stretch);
    Self().SetLocalPosition(shift);
}

std::string ArmorPiece::GetBodyPartNameToApply() const
{
    const size_t end = Name().find('_');
    return end == std::string::npos ? std::string() : Name().substr(0, end);
}

void ArmorPiece::DestroyArmorPieceAndAllOfSameType(const Vector3& impactDirection, bool playSound)
{
    Character* owner = _owner;
    // Without an owner there are no related pieces to find, so only this one breaks.
    if (!owner)
        return DestroyArmorPiece(impactDirection);
    if (owner->IsMainPlayer())
        ArmorManager::Instance()->RemoveArmorFromPlayerData(ShieldingBodyPart);
    if (DestroyOthersOfSameType)
    {
        // For parts that require it, the cascade stays among pieces with the same object two
        // levels up. If there is no such object, no piece passes this test.
        const Object* grandparent = Self().Ancestor(2);
        for (ArmorPiece* piece : owner->GetArmorPiecesShieldingPart(ShieldingBodyPart))
            if (!_destroySameTypeOnlyIfSharesParent || (grandparent && piece->Self().Ancestor(2) == grandparent))
                piece->DestroyArmorPiece(impactDirection);
    }
    // The loop may already have broken this piece, in which case the call does nothing. It is
    // still needed when the cascade is off or has left this piece out.
    DestroyArmorPiece(impactDirection);
    owner->PlayArmorShatteredAnimation(impactDirection);
    if (playSound)
        AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->ArmorDestroyed, owner->Position());
}

void ArmorPiece::DestroyArmorPiece(const Vector3& impactDirection)
{
    // Sets the flag before anything else happens, so a repeated call, even from within the
    // notifications below, returns here.
    if (std::exchange(_hasBeenDestroyed, true))
        return;
    for (Object* plate : PiecesToDetach)
    {
        if (!plate)
            continue;
        // The plate must leave the piece before the piece is destroyed below, or it would vanish
        // with it instead of flying off.
        plate->SetParent(LevelSpecificWorldRoot::Root());
        RigidBody& body = plate->Add<RigidBody>();
        body.SetVelocity(impactDirection * 15 + Chance().Vector({-5, 2, -5}, {5, 8, 5}));
        body.SetAngularVelocity(Chance().InUnitSphere() * 10);
        if (Collider* collider = plate->FindBelow<Collider>(Look::Everywhere))
            collider->SetEnabled(true);
        plate->Add<DestroyAfterWait>().WaitTime = Chance().Float(2, 2.5f);
    }
    // Clears the reference now, because the piece itself is destroyed only at the end of the frame.
    if (_mechBodyPart)
        _mechBodyPart->SetArmor(nullptr);
    if (_owner)
        _owner->OnArmorPieceDestroyed(*this);
    Self().Destroy();
}

} // namespace tarnwick
