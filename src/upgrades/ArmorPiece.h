#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

class BaseBodyPart;
class Character;
class Volume;

/// A piece of armour on a body part. It absorbs one hit for the part and then flies off. The name of its template
/// defines where it belongs: "Head_Helmet" fits the body part below "Head".
class ArmorPiece : public Component
{
public:
    /// Adopts the type and pose of any part that it is put on, and is slightly larger.
    bool MatchTypeAndScaleToBodyPart = false;
    /// The type of body part that it fits.
    MechBodyPartType ShieldingBodyPart = MechBodyPartType::None;
    /// Also protects the parent part.
    bool ProtectParent = false;
    /// If true, the other pieces for the same type of body part shatter with it.
    bool DestroyOthersOfSameType = true;
    /// Its plates, each with a collider.
    std::vector<Ref<Object>> PiecesToDetach;
    /// The body part that it was modelled on. It is stretched to fit parts of other sizes. Without this, it is never
    /// stretched.
    Ref<Volume> MadeFor;

    static void Describe(TypeOf<ArmorPiece>& type);

    void Initialize(BaseBodyPart& mechBodyPart, Character& owner);
    /// The name of the object that holds the matching body part.
    std::string GetBodyPartNameToApply() const;
    /// Called when the piece is hit.
    void DestroyArmorPieceAndAllOfSameType(const Vector3& impactDirection, bool playSound);
    /// Destroys only this piece, without a sound. Does nothing if it is already destroyed.
    void DestroyArmorPiece(const Vector3& impactDirection);

private:
    void fitTo(const Volume& part);

    Ref<BaseBodyPart> _mechBodyPart;
    Ref<Character> _owner;
    bool _hasBeenDestroyed = false;
    bool _destroySameTypeOnlyIfSharesParent = false;
};

} // namespace tarnwick
