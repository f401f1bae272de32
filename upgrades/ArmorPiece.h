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

/// A piece of armour on a body part: it takes one hit in its place, and flies off. The name of its template says where
/// it belongs: "Head_Helmet" fits the part that hangs on "Head".
class ArmorPiece : public Component
{
public:
    /// It takes the kind and pose of whatever part it is put on, and is a little larger.
    bool MatchTypeAndScaleToBodyPart = false;
    /// The kind of part it fits.
    MechBodyPartType ShieldingBodyPart = MechBodyPartType::None;
    /// It covers the parent part as well.
    bool ProtectParent = false;
    /// The other pieces of its kind shatter with it.
    bool DestroyOthersOfSameType = true;
    /// Its plates, each with a collider.
    std::vector<Ref<Object>> PiecesToDetach;
    /// The part around which it was drawn. On a part of another size it is stretched to fit; without one it never is.
    Ref<Volume> MadeFor;

    static void Describe(TypeOf<ArmorPiece>& type);

    void Initialize(BaseBodyPart& mechBodyPart, Character& owner);
    /// The name of the object that holds such a part.
    std::string GetBodyPartNameToApply() const;
    /// It was hit.
    void DestroyArmorPieceAndAllOfSameType(const Vector3& impactDirection, bool playSound);
    /// This one alone, and quietly. Harmless when repeated.
    void DestroyArmorPiece(const Vector3& impactDirection);

private:
    void fitTo(const Volume& part);

    Ref<BaseBodyPart> _mechBodyPart;
    Ref<Character> _owner;
    bool _hasBeenDestroyed = false;
    bool _destroySameTypeOnlyIfSharesParent = false;
};

} // namespace tarnwick
