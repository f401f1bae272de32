#pragma once
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/MeleeImpactArea.h"

namespace tarnwick
{

class OwnedVolume;
class Volume;

/// A weapon that strikes: what is seen of it, and the volume by which it hits.
class WeaponModel : public HeldWeapon
{
public:
    /// What falls to the floor when it is dropped. The first that has voxels is what the weapon looks like.
    std::vector<Ref<Object>> PartsToDrop;
    Ref<tarnwick::MeleeImpactArea> MeleeImpactArea;
    /// There exactly while its damage is active.
    Ref<OwnedVolume> KickProbe;
    /// Dropping it hides these, and leaves the rest of it in the hand.
    std::vector<Ref<Object>> PartsToHideInsteadOfRoot;
    /// A greatsword does not change where this one hits.
    bool IsDefaultPlayerModel = false;

    static void Describe(TypeOf<WeaponModel>& type);

    /// None without a hit volume, and once it was dropped.
    Robot* GetOwner() const;
    bool OwnerIsMainPlayer() const;
    Volume* GetPrimaryVolume() const;
    /// Shows a copy of another model in place of its own; none when it has nothing to replace.
    Object* ReplaceWithTemplate(const Object& modelTemplate);

    void SetOwner(Robot& owner) override;
    void AddImmuneCharacter(Robot& character) override;
    void RemoveImmuneCharacter(Robot& character) override;
    void SetWeaponDamageActive(bool value) override;
    bool IsWeaponDamageActive() const override { return MeleeImpactArea && MeleeImpactArea->IsDamageActive(); }
    bool TryPlayImpactSound(int attackID, BaseBodyPart& bodyPartHit, Robot* limbOwner) override;
    void SetFireSpreadDefinition(const FireSpreadDefinition* fire) override;
    void ReplaceModelWithVariantMatching(bool isOnFire, bool isMultiplayer, const Colour& weaponGlowColor,
                                         bool isEMP) override;
    Object* GetKickProbe() const override;
    void DropWeapon() override;

private:
    struct Variant
    {
        bool IsOnFire = false, IsMultiplayer = false, IsEMP = false;
        bool operator==(const Variant&) const = default;
    };
    Ref<Object>* replaceablePart();
    void recolourGlow(const Object& model, const Colour& glow) const;
    void resizeHitVolume(bool isGreatSword);
    void dropParts();

    Variant _variant;
    bool _hasChangedGlowColorOfWeapon = false;
};

} // namespace tarnwick
