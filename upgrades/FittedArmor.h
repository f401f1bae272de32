#pragma once
#include "engine/base/Vector.h"
#include "net/schema/MechBodyPartID.h"

namespace tarnwick
{

/// A piece of armour as the body part under it sees it. ArmorPiece implements it.
class FittedArmor
{
public:
    virtual ~FittedArmor() = default;
    /// The kind of part it fits.
    virtual MechBodyPartType GetShieldingBodyPart() const { return MechBodyPartType::None; }
    /// The name of the object that holds such a part.
    virtual std::string GetBodyPartNameToApply() const { return {}; }
    /// It covers the parent part as well.
    virtual bool ProtectsParent() const { return false; }
    virtual void DestroyArmorPieceAndAllOfSameType(const Vector3& /*impactDirection*/, bool /*playSound*/) {}
};

} // namespace tarnwick
