#include "combat/weapons/WeaponModel.h"
#include "combat/weapons/KickTriggerProbe.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "combat/weapons/WeaponManager.h"
#include "core/util/HSBColor.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "presentation/effects/PlaySoundOnHitGround.h"
#include "robot/body/MindSpaceBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageTarget.h"
#include "voxel/ReplaceVoxelColor.h"
#include "voxel/VoxelMaterialManager.h"

namespace tarnwick
{

namespace
{
/// True if the glow could be mistaken for an enemy's, whose weapons glow in the colour of their eyes. Greys have no
/// hue.
bool looksLikeEnemy(const HSBColor& glow)
{
    constexpr float alike = 25, mostGrey = 0.2f;
    const VoxelMaterialManager* looks = VoxelMaterialManager::Instance();
    return looks && glow.s > mostGrey &&
           std::abs(DeltaAngle(glow.h * 360, HSBColor(looks->EnemyEyeColor).h * 360)) < alike;
}
} // namespace

void WeaponModel::Describe(TypeOf<WeaponModel>& type)
{
    type.Field("WeaponType", &WeaponModel::WeaponType);
    type.Field("ShowAdditionalType", &WeaponModel::ShowAdditionalType);
    type.Field("PartsToDrop", &WeaponModel::PartsToDrop);
    type.Field("MeleeImpactArea", &WeaponModel::MeleeImpactArea);
    type.Field("KickProbe", &WeaponModel::KickProbe);
    type.Field("BodyPartsToDrop", &WeaponModel::BodyPartsToDrop);
    type.Field("PartsToHideInsteadOfRoot", &WeaponModel::PartsToHideInsteadOfRoot);
    type.Field("IsDefaultPlayerModel", &WeaponModel::IsDefaultPlayerModel);
}

// Owner and damage.

void WeaponModel::SetOwner(FirstPersonMover& owner)
{
    if (MeleeImpactArea)
        MeleeImpactArea->SetOwner(owner);
    // A shield must be among its robot's parts even before it is first shown, for saved damage and for repairs. Parts
    // only know their names and voxels once they have been active.
    if (!Self().IsActiveSelf() && FindBelow<BaseBodyPart>(Look::Everywhere))
    {
        Self().SetActive(true);
        Self().SetActive(false);
    }
    if (!KickProbe)
        return;
    KickProbe->Initialize(owner);
    KickProbe->Self().SetActive(false);
}

void WeaponModel::AddImmuneCharacter(Character& character)
{
    if (MeleeImpactArea)
        MeleeImpactArea->AddImmuneCharacter(character);
}

void WeaponModel::RemoveImmuneCharacter(Character& character)
{
    if (MeleeImpactArea)
        MeleeImpactArea->RemoveImmuneCharacter(character);
}

FirstPersonMover* WeaponModel::GetOwner() const
{
    return MeleeImpactArea && !IsWeaponDropped() ? MeleeImpactArea->GetOwner() : nullptr;
}

bool WeaponModel::OwnerIsMainPlayer() const
{
    const Character* owner = MeleeImpactArea ? MeleeImpactArea->GetOwner() : nullptr;
    return owner && owner->IsMainPlayer();
}

void WeaponModel::SetWeaponDamageActive(bool value)
{
    if (MeleeImpactArea)
        MeleeImpactArea->SetDamageActive(value);
    if (KickProbe)
        KickProbe->Self().SetActive(value);
}

bool WeaponModel::IsWeaponDamageActive() const { return MeleeImpactArea && MeleeImpactArea->IsDamageActive(); }

bool WeaponModel::TryPlayImpactSound(int attackID, BaseBodyPart& bodyPartHit, Character* limbOwner)
{
    return MeleeImpactArea && MeleeImpactArea->TryPlayImpactSoundForAttackID(attackID, bodyPartHit, limbOwner);
}

void WeaponModel::SetFireSpreadDefinition(const FireSpreadDefinition* fire)
{
    if (MeleeImpactArea)
        MeleeImpactArea->SetFireSpreadDefinition(fire);
}

void WeaponModel::SetIsEMPDamage(bool value, float empStunDuration)
{
    if (MeleeImpactArea)
        MeleeImpactArea->SetIsEMPDamage(value, empStunDuration);
}

// Appearance.

Volume* WeaponModel::GetPrimaryVolume() const
{
    for (const Ref<Object>& part : PartsToDrop)
        if (Volume* volume = part->Find<Volume>())
            return volume;
    return nullptr;
}

Ref<Object>* WeaponModel::replaceablePart()
{
    const auto part = std::ranges::find_if(PartsToDrop, [&](const Ref<Object>& one)
                                           { return PartsToDrop.size() == 1 || one->Find<Volume>(); });
    return part == PartsToDrop.end() ? nullptr : &*part;
}

Object* WeaponModel::ReplaceWithTemplate(const Object& modelTemplate)
{
    Ref<Object>* part = replaceablePart();
    if (!part)
        return nullptr;
    Object& model = App::Current().World.Instantiate(modelTemplate, Placement(*(*part)->Parent()));
    (*part)->Destroy();
    *part = model;
    return &model;
}

void WeaponModel::ReplaceModelWithVariantMatching(const WeaponVariant& variant, const Colour& weaponGlowColor)
{
    const bool isSword = WeaponType == tarnwick::WeaponType::Sword;
    if (variant == WeaponVariant())
    {
        if (std::exchange(_hasChangedGlowColorOfWeapon, true))
            return;
        if (const Volume* model = GetPrimaryVolume())
            recolourGlow(model->Self(), weaponGlowColor);
        if (isSword && GameModeManager::IsMultiplayer())
            resizeHitVolume(false);
        return;
    }
    if (std::exchange(_variant, variant) == variant)
        return;
    const WeaponManager* weapons = WeaponManager::Instance();
    const Object* look = weapons ? weapons->GetWeaponModelReplacementTemplate(WeaponType, variant) : nullptr;
    const Object* model = look ? ReplaceWithTemplate(*look) : nullptr;
    if (!model || !variant.IsMultiplayer)
        return;
    if (isSword)
        resizeHitVolume(true);
    recolourGlow(*model, weaponGlowColor);
}

void WeaponModel::resizeHitVolume(bool isGreatSword)
{
    const WeaponManager* weapons = WeaponManager::Instance();
    if (!MeleeImpactArea || !weapons)
        return;
    Object& volume = MeleeImpactArea->Self();
    Vector3 scale = volume.LocalScale(), position = volume.LocalPosition();
    if (isGreatSword)
        scale.Z = weapons->MultiplayerSwordScaleZ;
    if (!IsDefaultPlayerModel)
    {
        scale.Y = weapons->MultiplayerSwordScaleY;
        position.X = weapons->MultiplayerSwordPosX;
    }
    volume.SetLocalScale(scale);
    volume.SetLocalPosition(position);
}

void WeaponModel::recolourGlow(const Object& model, const Colour& glow) const
{
    const HSBColor target(glow);
    const Character* owner = GetOwner();
    // In that case the weapon keeps its default glow.
    if (owner && owner->IsPlayerTeam && !GameModeManager::IsMultiplayer() && looksLikeEnemy(target))
        return;
    for (const ReplaceVoxelColor* replacement : model.All<ReplaceVoxelColor>())
    {
        Volume* volume = model.Find<Volume>();
        if (replacement->ReplaceColorOnStart || !volume)
            continue;
        HSBColor colour(replacement->New);
        colour.b = 1;
        colour.h = target.h;
        if (target.s == 0)
            colour.s = 0;
        ReplaceVoxelColor::ReplaceColors(*volume, replacement->Old, colour.ToColor(), owner && owner->IsMainPlayer());
    }
}

// Dropping the weapon.

void WeaponModel::DropWeapon()
{
    if (std::exchange(_isWeaponDropped, true) || !Self().IsActive())
        return;
    if (!GameModeManager::ShouldDetachBodyParts())
        return Self().SetActive(false);
    dropBodyParts();
    dropParts();
    for (const Ref<Object>& part : PartsToHideInsteadOfRoot)
        part->SetActive(false);
    if (PartsToHideInsteadOfRoot.empty())
        Self().SetActive(false);
}

void WeaponModel::dropBodyParts()
{
    if (BodyPartsToDrop.empty())
        return;
    const Vector3 direction = Chance().Vector(-Vector3::One(), Vector3::One());
    for (const Ref<MindSpaceBodyPart>& part : BodyPartsToDrop)
        if (part)
            part->DetachSelfAndChildrenFromParent(direction, nullptr);
}

void WeaponModel::dropParts()
{
    if (PartsToDrop.empty())
        return;
    Object& dropped = App::Current().World.Create("Dropped" + Name());
    dropped.SetPose(Position(), Rotation());
    dropped.SetParent(LevelSpecificWorldRoot::Root());
    RigidBody& body = dropped.Add<RigidBody>();
    for (const Ref<Object>& part : PartsToDrop)
        part->SetParent(&dropped);
    for (Volume* volume : dropped.AllBelow<Volume>())
    {
        volume->CollisionTrigger = false;
        volume->ChangeCollisionMode(CollisionMode::MeshColliderConvex);
    }
    Collider::SetTriggersBelow(dropped, false);
    body.SetVelocity({0, 5, 0});
    dropped.Add<PlaySoundOnHitGround>().SetClip("SwordHitGround");
    GarbageTarget& garbage = dropped.Add<GarbageTarget>();
    garbage.MarkReadyToCollect();
    garbage.SortingWeaponType = WeaponType;
    garbage.IsInterestingGarbage = true;
}

} // namespace tarnwick
