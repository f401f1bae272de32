#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

/// A piece of armour on a body part: it takes one hit in its place.
class ArmorPiece : public Component
{
public:
    /// The kind of part it fits.
    MechBodyPartType ShieldingBodyPart = MechBodyPartType::None;
    /// It covers the parent part as well.
    bool ProtectParent = false;

    /// The name of the object that holds such a part.
    std::string GetBodyPartNameToApply() const
    {
        NotYet();
        return {};
    }
    void DestroyArmorPiece(const Vector3& /*impactDirection*/) { NotYet(); }
    virtual void DestroyArmorPieceAndAllOfSameType(const Vector3& /*impactDirection*/, bool /*playSound*/) { NotYet(); }
};

} // namespace tarnwick
