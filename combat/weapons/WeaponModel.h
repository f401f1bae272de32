#pragma once
#include "combat/WeaponType.h"
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class BaseBodyPart;
class Character;
class FireSpreadDefinition;
class FirstPersonMover;
class KickTriggerProbe;
class MeleeImpactArea;
class MindSpaceBodyPart;
class Volume;

/// What a weapon does, as far as it looks different for it.
struct WeaponVariant
{
    bool IsOnFire = false, IsMultiplayer = false, IsEMP = false;
    bool operator==(const WeaponVariant&) const = default;
};

/// A weapon on a robot's model: what is seen of it, and the volume by which it hits, if it has one.
class WeaponModel : public Component
{
public:
    tarnwick::WeaponType WeaponType = tarnwick::WeaponType::None;
    /// Shown together with this one when the robot carries that too.
    tarnwick::WeaponType ShowAdditionalType = tarnwick::WeaponType::None;
    /// What falls to the floor when it is dropped. The first that has voxels is what the weapon looks like.
    std::vector<Ref<Object>> PartsToDrop;
    Ref<tarnwick::MeleeImpactArea> MeleeImpactArea;
    /// There exactly while its damage is active.
    Ref<KickTriggerProbe> KickProbe;
    /// Of a weapon that is not made of voxels: they come off when it is dropped.
    std::vector<Ref<MindSpaceBodyPart>> BodyPartsToDrop;
    /// Dropping it hides these, and leaves the rest of it in the hand.
    std::vector<Ref<Object>> PartsToHideInsteadOfRoot;
    /// A greatsword does not change where this one hits.
    bool IsDefaultPlayerModel = false;

    static void Describe(TypeOf<WeaponModel>& type);

    /// None without a hit volume, and once it was dropped.
    FirstPersonMover* GetOwner() const;
    bool OwnerIsMainPlayer() const;
    Volume* GetPrimaryVolume() const;
    /// Shows a copy of another model in place of its own; none when it has nothing to replace.
    Object* ReplaceWithTemplate(const Object& modelTemplate);

    virtual void SetOwner(FirstPersonMover& owner);
    void AddImmuneCharacter(Character& character);
    void RemoveImmuneCharacter(Character& character);
    /// Cuts what it touches as long as it is active.
    virtual void SetWeaponDamageActive(bool value);
    bool IsWeaponDamageActive() const;
    /// False when that attack was heard already on that robot.
    bool TryPlayImpactSound(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner);
    /// What it sets on fire, and how; none for nothing.
    void SetFireSpreadDefinition(const FireSpreadDefinition* fire);
    /// Stuns whom it hits.
    void SetIsEMPDamage(bool value, float empStunDuration);
    /// Looks like what it does.
    void ReplaceModelWithVariantMatching(const WeaponVariant& variant, const Colour& weaponGlowColor);
    /// Lets go of it for good: it falls to the floor.
    void DropWeapon();
    bool IsWeaponDropped() const { return _isWeaponDropped; }

private:
    Ref<Object>* replaceablePart();
    void recolourGlow(const Object& model, const Colour& glow) const;
    void resizeHitVolume(bool isGreatSword);
    void dropBodyParts();
    void dropParts();

    bool _isWeaponDropped = false;
    WeaponVariant _variant;
    bool _hasChangedGlowColorOfWeapon = false;
};

} // namespace tarnwick
