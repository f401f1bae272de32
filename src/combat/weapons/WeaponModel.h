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

/// The properties of a weapon that can change its model.
struct WeaponVariant
{
    bool IsOnFire = false, IsMultiplayer = false, IsEMP = false;
    bool operator==(const WeaponVariant&) const = default;
};

/// A weapon on a robot's model: its visible parts, and its hit volume if it has one.
class WeaponModel : public Component
{
public:
    tarnwick::WeaponType WeaponType = tarnwick::WeaponType::None;
    /// Another kind of weapon that is shown together with this one if the robot has it.
    tarnwick::WeaponType ShowAdditionalType = tarnwick::WeaponType::None;
    /// What falls to the ground when the weapon is dropped. The first part with voxels is the weapon's visible model.
    std::vector<Ref<Object>> PartsToDrop;
    Ref<tarnwick::MeleeImpactArea> MeleeImpactArea;
    /// Active exactly while the weapon's damage is active.
    Ref<KickTriggerProbe> KickProbe;
    /// For weapons that are not made of voxels: these parts come off when the weapon is dropped.
    std::vector<Ref<MindSpaceBodyPart>> BodyPartsToDrop;
    /// If set, dropping the weapon hides only these, and the rest stays in the hand.
    std::vector<Ref<Object>> PartsToHideInsteadOfRoot;
    /// Keeps the height and position of its hit volume when it becomes a greatsword.
    bool IsDefaultPlayerModel = false;

    static void Describe(TypeOf<WeaponModel>& type);

    /// null without a hit volume, and after the weapon was dropped.
    FirstPersonMover* GetOwner() const;
    bool OwnerIsMainPlayer() const;
    Volume* GetPrimaryVolume() const;
    /// Replaces its model with a copy of `modelTemplate` and returns the copy. Returns null if there is nothing to
    /// replace.
    Object* ReplaceWithTemplate(const Object& modelTemplate);

    virtual void SetOwner(FirstPersonMover& owner);
    void AddImmuneCharacter(Character& character);
    void RemoveImmuneCharacter(Character& character);
    /// The weapon damages what it touches while this is active.
    virtual void SetWeaponDamageActive(bool value);
    bool IsWeaponDamageActive() const;
    /// Returns false if the sound of that attack on that robot has already been played.
    bool TryPlayImpactSound(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner);
    /// How the things it hits catch fire; null for no fire.
    void SetFireSpreadDefinition(const FireSpreadDefinition* fire);
    /// EMP damage stuns the robots it hits.
    void SetIsEMPDamage(bool value, float empStunDuration);
    /// Changes the weapon's model to match its effects.
    void ReplaceModelWithVariantMatching(const WeaponVariant& variant, const Colour& weaponGlowColor);
    /// Drops the weapon for good: it falls to the ground.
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
