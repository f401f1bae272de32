#include "robot/model/CharacterModel.h"
#include "ai/EnemyFactory.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/JetpackVFX.h"
#include "combat/weapons/KickTriggerProbe.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "combat/weapons/WeaponManager.h"
#include "combat/weapons/WeaponModel.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/BehaviourManager.h"
#include "core/util/HSBColor.h"
#include "engine/physics/Collider.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/OverrideBodyPartMaterials.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/FourLeggedBalancer.h"
#include "robot/model/MechLegsAnimator.h"
#include "story/CutSceneManager.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorOverride.h"
#include "upgrades/ArmorPiece.h"
#include "voxel/ReplaceVoxelColor.h"
#include "voxel/ReplaceVoxelColorsInChildren.h"

namespace tarnwick
{

void CharacterModel::Describe(TypeOf<CharacterModel>& type)
{
    type.Field("UpperAnimator", &CharacterModel::UpperAnimator);
    type.Field("LegsAnimator", &CharacterModel::LegsAnimator);
    type.Field("HipsTransform", &CharacterModel::HipsTransform);
    type.Field("TorsoTransform", &CharacterModel::TorsoTransform);
    type.Field("SpineTransform", &CharacterModel::SpineTransform);
    type.Field("TorsoBodyPart", &CharacterModel::TorsoBodyPart);
    type.Field("LegsTransform", &CharacterModel::LegsTransform);
    type.Field("FloorCollider", &CharacterModel::FloorCollider);
    type.Field("LowerLegRight", &CharacterModel::LowerLegRight);
    type.Field("LowerLegLeft", &CharacterModel::LowerLegLeft);
    type.Field("MouthSpawnPoint", &CharacterModel::MouthSpawnPoint);
    type.Field("ChestSpawnPoint", &CharacterModel::ChestSpawnPoint);
    type.Field("BombSpawnPoint", &CharacterModel::BombSpawnPoint);
    type.Field("SummonAllySpawnPoint", &CharacterModel::SummonAllySpawnPoint);
    type.Field("RiderContainer", &CharacterModel::RiderContainer);
    type.Field("HeadTopAttachPoint", &CharacterModel::HeadTopAttachPoint);
    type.Field("PatternColor", &CharacterModel::PatternColor);
    type.Field("SecondPatternColor", &CharacterModel::SecondPatternColor);
    type.Field("DefaultPatternOverrideColor", &CharacterModel::DefaultPatternOverrideColor);
    type.Field("MultiplayerColorsToOverride", &CharacterModel::MultiplayerColorsToOverride);
    type.Field("MultiplayerColorPreservesLuminocity", &CharacterModel::MultiplayerColorPreservesLuminocity);
    type.Field("CenterOfChestOverride", &CharacterModel::CenterOfChestOverride);
    type.Field("SummonSpawnLight", &CharacterModel::SummonSpawnLight);
    type.Field("ShockwaveSpawnPoint", &CharacterModel::ShockwaveSpawnPoint);
    type.Field("HeadLethalDamageOffsetFromNeck", &CharacterModel::HeadLethalDamageOffsetFromNeck);
    type.Field("UsesMindSpaceBodyParts", &CharacterModel::UsesMindSpaceBodyParts);
    type.Field("WeaponModels", &CharacterModel::WeaponModels);
    type.Field("ArrowHolder", &CharacterModel::ArrowHolder);
    type.Field("JetpackVFX", &CharacterModel::JetpackVFX);
    type.Field("DeactivateOnDeath", &CharacterModel::DeactivateOnDeath);
    type.Field("DeactivateOnFlameBreath", &CharacterModel::DeactivateOnFlameBreath);
    type.Field("ConstructionProps", &CharacterModel::ConstructionProps);
}

void CharacterModel::SetOwner(FirstPersonMover& owner)
{
    _owner = owner;
    if (LegsTransform)
        _legBalancer = LegsTransform->Find<FourLeggedBalancer>();
    if (_legBalancer)
        _hasFleetOverseerLegs = true;
    for (WeaponModel* weapon : weapons())
        weapon->SetOwner(owner);
    if (SummonSpawnLight)
        SummonSpawnLight->Self().SetActive(false);
    _bodypartAnimationTransforms.clear();
}

std::vector<WeaponModel*> CharacterModel::weapons() const
{
    std::vector<WeaponModel*> left;
    for (WeaponModel* weapon : WeaponModels)
        if (weapon)
            left.push_back(weapon);
    return left;
}

WeaponModel* CharacterModel::GetWeaponModel(WeaponType weaponType) const
{
    for (WeaponModel* weapon : WeaponModels)
        if (weapon && weapon->WeaponType == weaponType)
            return weapon;
    return nullptr;
}

bool CharacterModel::IsWeaponModelVisibleAndNotDropped(WeaponType weaponType) const
{
    const WeaponModel* weapon = GetWeaponModel(weaponType);
    return weapon && weapon->Self().IsActive() && !weapon->IsWeaponDropped();
}

Vector3 CharacterModel::GetCenterOfChestPosition() const
{
    const Object* chest = &Self();
    for (const Ref<Object>* better : {&SpineTransform, &TorsoTransform, &CenterOfChestOverride})
        if (*better)
            chest = *better;
    return chest->Position() + Vector3(0, 0.2f, 0);
}

std::vector<Ref<Object>> CharacterModel::GetArmorTemplatesUsed() const
{
    if (const ArmorOverride* own = Find<ArmorOverride>())
        return own->ArmorPieces;
    return ArmorManager::Instance()->ArmorTemplates;
}

// Animations.

CharacterModel::Half CharacterModel::upper() const
{
    return {UpperAnimator, "Idle_Sword", "PlayUpperWithTimeSkipped", &FirstPersonMover::OnPlayUpperAnimationCalled};
}

CharacterModel::Half CharacterModel::legs() const
{
    return {LegsAnimator, "Idle", "PlayLegsWithTimeSkipped", &FirstPersonMover::OnPlayLegsAnimationCalled};
}

void CharacterModel::notifyOwner(const Half& half, std::string_view animationName) const
{
    if (_owner && _owner->IsAttachedAndAlive())
        ((*_owner).*half.Told)(std::string(animationName));
}

/// True if the animation must not start because something else controls the upper body. For example, a robot that is
/// hit while it is being built must not flinch.
bool CharacterModel::isKeptFrom(const Half& half, std::string_view animationName) const
{
    return _upperAnimatorSettingDisabled && half.Mover && !half.Mover->Has(animationName);
}

void CharacterModel::play(const Half& half, std::string_view animationName, float normalizedTime) const
{
    if (isKeptFrom(half, animationName))
        return;
    if (half.Mover)
    {
        half.Mover->Speed = 1;
        half.Mover->Play(animationName, normalizedTime);
    }
    notifyOwner(half, animationName);
}

void CharacterModel::crossFade(const Half& half, std::string_view animationName, float fadeDurationSeconds) const
{
    if (isKeptFrom(half, animationName))
        return;
    if (half.Mover)
    {
        half.Mover->Speed = 1;
        half.Mover->CrossFade(animationName, fadeDurationSeconds);
    }
    notifyOwner(half, animationName);
}

namespace
{
/// Returns 0 or less if the duration is unknown.
float durationOf(const Animator& mover, std::string_view animationName)
{
    const CharacterAnimationManager* catalogue = CharacterAnimationManager::Instance();
    return catalogue ? catalogue->GetAnimationDuration(mover.Controller, animationName) : -1;
}
} // namespace

void CharacterModel::playWithTimeSkipped(const Half& half, std::string_view animationName, float secondsToSkip,
                                         bool logErrorForMissingTimeInfo) const
{
    if (!half.Mover)
        return;
    const float duration = durationOf(*half.Mover, animationName);
    if (duration <= 0 && logErrorForMissingTimeInfo)
        if (const WeaponManager* weapons = WeaponManager::Instance();
            weapons && weapons->IsCombatAnimationController(half.Mover->Controller.get()))
            TheLog().Error(std::string(half.Caller) + ", no duration known for " + std::string(animationName));
    // The first event of a blow makes the weapon or the foot hit, so it must not be skipped. It must also not come
    // while the robot still blends into the animation, because the weapon would hit things on its way there.
    const float longest = std::max(0.0f, half.Mover->FirstEvent(animationName) * duration - half.Mover->Softness);
    play(half, animationName, duration > 0 ? std::min(secondsToSkip, longest) / duration : 0);
}

void CharacterModel::renderFrame(const Half& half, std::string_view animationName, float timeSinceAnimationStart) const
{
    const float duration = half.Mover ? durationOf(*half.Mover, animationName) : -1;
    if (duration <= 0)
        return;
    if (timeSinceAnimationStart / duration > 1)
        return play(half, half.Idle, 0);
    const float softness = std::exchange(half.Mover->Softness, 0.0f); // a frozen clip never finishes blending in
    play(half, animationName, timeSinceAnimationStart / duration);
    half.Mover->Softness = softness;
    half.Mover->Speed = 0;
}

std::shared_ptr<AnimatorController> CharacterModel::GetUpperAnimationController() const
{
    return UpperAnimator ? UpperAnimator->Controller : nullptr;
}

std::shared_ptr<AnimatorController> CharacterModel::GetLowerAnimationController() const
{
    return LegsAnimator ? LegsAnimator->Controller : nullptr;
}

void CharacterModel::SetUpperAnimator(const std::shared_ptr<AnimatorController>& animationController)
{
    if (!UpperAnimator || UpperAnimator->Controller == animationController || _upperAnimatorSettingDisabled)
        return;
    UpperAnimator->Controller = animationController;
    if (CharacterAnimationManager* catalogue = CharacterAnimationManager::Instance())
        catalogue->CacheAnimationDurations(animationController);
}

void CharacterModel::PlayUpper(std::string_view animationName, float normalizedTime)
{
    play(upper(), animationName, normalizedTime);
}

void CharacterModel::PlayLegs(std::string_view animationName, float normalizedTime)
{
    play(legs(), animationName, normalizedTime);
}

void CharacterModel::CrossFadeUpper(std::string_view animationName, float fadeDurationSeconds)
{
    crossFade(upper(), animationName, fadeDurationSeconds);
}

void CharacterModel::CrossFadeLegs(std::string_view animationName, float fadeDurationSeconds)
{
    crossFade(legs(), animationName, fadeDurationSeconds);
}

void CharacterModel::PlayUpperWithTimeSkipped(std::string_view animationName, float secondsToSkip,
                                              bool logErrorForMissingTimeInfo)
{
    playWithTimeSkipped(upper(), animationName, secondsToSkip, logErrorForMissingTimeInfo);
}

void CharacterModel::PlayLegsWithTimeSkipped(std::string_view animationName, float secondsToSkip,
                                             bool logErrorForMissingTimeInfo)
{
    playWithTimeSkipped(legs(), animationName, secondsToSkip, logErrorForMissingTimeInfo);
}

void CharacterModel::RenderUpperAnimationFrame(std::string_view animationName, float timeSinceAnimationStart)
{
    renderFrame(upper(), animationName, timeSinceAnimationStart);
}

void CharacterModel::RenderLowerAnimationFrame(std::string_view animationName, float timeSinceAnimationStart)
{
    renderFrame(legs(), animationName, timeSinceAnimationStart);
}

void CharacterModel::SetUpperBool(std::string_view property, bool value)
{
    if (UpperAnimator)
        UpperAnimator->SetBool(property, value);
}

void CharacterModel::SetUpperFloat(std::string_view property, float value)
{
    if (UpperAnimator)
        UpperAnimator->SetFloat(property, value);
}

void CharacterModel::SetLegsBool(std::string_view property, bool value)
{
    if (LegsAnimator)
        LegsAnimator->SetBool(property, value);
}

void CharacterModel::SetLegsFloat(std::string_view property, float value)
{
    if (LegsAnimator)
        LegsAnimator->SetFloat(property, value);
}

bool CharacterModel::GetLegsBool(std::string_view property) const
{
    return LegsAnimator && LegsAnimator->Bool(property);
}

void CharacterModel::PauseLower()
{
    if (LegsAnimator)
        LegsAnimator->SetEnabled(false);
}

void CharacterModel::ResumeLower()
{
    if (LegsAnimator)
        LegsAnimator->SetEnabled(true);
}

void CharacterModel::OnPhysicsStep()
{
    if (!_owner && SpineTransform && LegsTransform) // if there is a robot, it does this itself
        SpineTransform->SetLocalPose(LegsTransform->LocalPosition(), LegsTransform->LocalRotation());
    if (LegsAnimator && !_isCharacterDead)
        _gait.Follow(Self(), *LegsAnimator, UpperAnimator);
}

// Manual posing.

void CharacterModel::SetManualUpperAnimationEnabled(bool animationIsManual)
{
    if (!UpperAnimator || animationIsManual == _isManualUpperAnimationEnabled)
        return;
    _isManualUpperAnimationEnabled = animationIsManual;
    UpperAnimator->SetEnabled(!animationIsManual);
}

void CharacterModel::SetManualLegsAnimationEnabled(bool animationIsManual)
{
    if (!LegsAnimator || animationIsManual == _isManualLegsAnimationEnabled)
        return;
    _isManualLegsAnimationEnabled = animationIsManual;
    LegsAnimator->SetEnabled(!animationIsManual);
    if (_legBalancer && !_isCharacterDead)
        _legBalancer->SetEnabledFromManualAnimation(!animationIsManual);
}

Object* CharacterModel::findBodyPart(const std::string& name, Object& below)
{
    const auto [place, isNew] = _bodypartAnimationTransforms.try_emplace(name);
    if (isNew)
        place->second = below.FindNamed(name);
    return place->second;
}

void CharacterModel::SetChildRotationFromAnimation(bool isUpperBody, const std::string& childName,
                                                   const Quaternion& quaternionValue)
{
    if (isUpperBody ? !_isManualUpperAnimationEnabled : !_isManualLegsAnimationEnabled)
        return;
    if (Object* child = findBodyPart(childName, (isUpperBody ? UpperAnimator : LegsAnimator)->Self()))
        child->SetLocalRotation(quaternionValue);
}

bool CharacterModel::HasChildBodyPart(const std::string& bodyPartName) { return findBodyPart(bodyPartName, Self()); }

Quaternion CharacterModel::GetChildRotationForBodypart(const std::string& bodyPartName) const
{
    return _bodypartAnimationTransforms.at(bodyPartName)->LocalRotation();
}

// Weapons.

void CharacterModel::AddCharacterImmuneToWeapons(Character& character)
{
    for (WeaponModel* weapon : weapons())
        weapon->AddImmuneCharacter(character);
}

void CharacterModel::RemoveCharacterImmuneToWeapons(Character& character)
{
    for (WeaponModel* weapon : weapons())
        weapon->RemoveImmuneCharacter(character);
}

void CharacterModel::SetAllWeaponModelsInactive()
{
    for (WeaponModel* weapon : weapons())
        weapon->Self().SetActive(false);
}

std::vector<WeaponModel*> CharacterModel::ShowAllWeaponModelsForType(WeaponType weaponType)
{
    std::vector<WeaponModel*> shown;
    for (WeaponModel* weapon : weapons())
        if (weapon->WeaponType == weaponType)
        {
            weapon->Self().SetActive(true);
            shown.push_back(weapon);
        }
    return shown;
}

void CharacterModel::DropAllWeaponModels()
{
    for (WeaponModel* weapon : weapons())
        if (weapon->Self().IsActive())
            weapon->DropWeapon();
}

void CharacterModel::DropSword()
{
    if (WeaponModel* sword = GetWeaponModel(WeaponType::Sword))
        sword->DropWeapon();
}

// Kicks.

namespace
{
void setProbe(const Ref<KickTriggerProbe>& probe, bool value, bool& isActive)
{
    if (!probe)
        return;
    probe->Self().SetActive(value);
    isActive = value;
}
} // namespace

Ref<KickTriggerProbe> CharacterModel::createKickProbe(Object* probeTemplate, Object* parent, float scale) const
{
    if (!probeTemplate || !parent)
        return {};
    Object& object = App::Current().World.Instantiate(*probeTemplate, *parent);
    Ref<KickTriggerProbe> probe = object.Find<KickTriggerProbe>();
    if (probe && _owner)
        probe->Initialize(*_owner);
    object.SetActive(false);
    object.SetLocalScale(object.LocalScale() * scale);
    return probe;
}

void CharacterModel::CreateKickProbes(float kickProbeScale)
{
    const EnemyFactory& templates = *EnemyFactory::Instance();
    _kickProbeRight = createKickProbe(templates.KickTriggerProbeTemplate, LowerLegRight, kickProbeScale);
    _kickProbeLeft = createKickProbe(templates.KickTriggerProbeTemplate, LowerLegLeft, kickProbeScale);
    if (const WeaponModel* shield = GetWeaponModel(WeaponType::Shield))
        _kickProbeShield = createKickProbe(templates.ShieldKickTriggerProbeTemplate, &shield->Self(), kickProbeScale);
}

void CharacterModel::SetRightLegKickProbeEnabled(bool value)
{
    setProbe(_kickProbeRight, value, _isRightKickProbeActive);
}

void CharacterModel::SetLeftLegKickProbeEnabled(bool value) { setProbe(_kickProbeLeft, value, _isLeftKickProbeActive); }

void CharacterModel::SetShieldKickProbeEnabled(bool value)
{
    setProbe(_kickProbeShield, value, _isShieldKickProbeActive);
}

void CharacterModel::DisableAllKickProbes()
{
    SetRightLegKickProbeEnabled(false);
    SetLeftLegKickProbeEnabled(false);
    SetShieldKickProbeEnabled(false);
}

bool CharacterModel::IsKickProbeActive() const
{
    return _isRightKickProbeActive || _isLeftKickProbeActive || _isShieldKickProbeActive;
}

Vector3 CharacterModel::GetActiveKickProbePosition() const
{
    for (const Ref<KickTriggerProbe>* probe : {&_kickProbeRight, &_kickProbeLeft, &_kickProbeShield})
        if (*probe && (*probe)->Self().IsActive())
            return (*probe)->Position();
    for (WeaponModel* weapon : weapons())
        if (weapon->KickProbe && weapon->IsWeaponDamageActive())
            return weapon->KickProbe->Position();
    TheLog().Error("GetActiveKickProbePosition called but no probe active!!!");
    return {};
}

void CharacterModel::EnableFeetShatterProbes()
{
    const Object* plan = EnemyFactory::Instance()->ShatterFootProbeTemplate;
    if (plan && _feetShatterProbes.empty())
        for (Object* leg : {LowerLegLeft.Get(), LowerLegRight.Get()})
            if (leg)
            {
                MeleeImpactArea& probe = *App::Current().World.Instantiate(*plan, *leg).Find<MeleeImpactArea>();
                probe.SetOwner(*_owner);
                _feetShatterProbes.emplace_back(probe);
            }
    for (const Ref<MeleeImpactArea>& probe : _feetShatterProbes)
    {
        probe->Self().SetActive(true);
        probe->SetDamageActive(true);
    }
}

void CharacterModel::DisableFeetShatterProbes()
{
    for (const Ref<MeleeImpactArea>& probe : _feetShatterProbes)
    {
        probe->SetDamageActive(false);
        probe->Self().SetActive(false);
    }
}

// Appearance.

template <class T>
void CharacterModel::hideAll()
{
    std::vector<Object*> shown;
    Self().Walk(
        [&](Object& object)
        {
            if (object.IsActive() && object.Find<T>())
                shown.push_back(&object);
            return object.IsActive();
        });
    for (Object* object : shown)
    {
        object->SetActive(false);
        _temporarilyHiddenObjects->push_back(object);
    }
}

void CharacterModel::HideAllBodyPartsandArmor()
{
    if (!_temporarilyHiddenObjects)
        _temporarilyHiddenObjects.emplace();
    hideAll<ArmorPiece>();
    hideAll<MechBodyPart>();
}

void CharacterModel::OnAttemptedToAddArmorPieces()
{
    if (_temporarilyHiddenObjects)
        hideAll<ArmorPiece>();
}

void CharacterModel::ShowAllHiddenBodyPartsAndArmor()
{
    const auto hidden = std::exchange(_temporarilyHiddenObjects, {});
    if (!hidden)
        return;
    for (const Ref<Object>& object : *hidden)
        if (object)
            object->SetActive(true);
    if (ReplaceVoxelColorsInChildren* colours = Find<ReplaceVoxelColorsInChildren>())
        colours->ReplaceColors();
    if (OverrideBodyPartMaterials* materials = Find<OverrideBodyPartMaterials>())
        materials->SwapMaterials();
}

void CharacterModel::OverridePatternColor(const Colour& newColor, bool forceMultiplayerHSBReplacement)
{
    _patternColorOverride = newColor;
    _hasSetPatternOverride = true;
    const bool isMultiplayer = forceMultiplayerHSBReplacement || GameModeManager::UsesMultiplayerColorsToOverride();

    std::vector<std::pair<Colour, Colour>> changes;
    if (isMultiplayer)
        for (const Colour& old : MultiplayerColorsToOverride)
        {
            HSBColor shifted(old);
            shifted.h = HSBColor(newColor).h;
            changes.push_back({old, MultiplayerColorPreservesLuminocity ? shifted.ToColor() : newColor});
        }
    else
    {
        changes.push_back({PatternColor, newColor});
        if (SecondPatternColor != Colour::Clear())
            changes.push_back({SecondPatternColor, newColor});
    }
    for (Volume* volume : Self().AllBelow<Volume>())
        for (const auto& [old, replacement] : changes)
            ReplaceVoxelColor::ReplaceColors(*volume, old, replacement, false);
    BehaviourManager::Instance().UpdateNextFrame(); // otherwise, the old colour would show for a moment

    if (ReplaceVoxelColorsInChildren* colours = isMultiplayer ? Find<ReplaceVoxelColorsInChildren>() : nullptr)
        colours->HueShiftTargetColorsTo(newColor);
}

void CharacterModel::SetObjectPusherActive(bool active)
{
    if (Collider* pusher = FloorCollider ? FloorCollider->Find<Collider>() : nullptr)
        pusher->SetEnabled(active);
}

void CharacterModel::DestroyConstructionProps()
{
    if (ConstructionProps)
        ConstructionProps->Destroy();
}

void CharacterModel::SetFlameBreathDeactivationObjectsVisible(bool visible)
{
    for (const Ref<Object>& object : DeactivateOnFlameBreath)
        if (object)
            object->SetActive(visible);
}

void CharacterModel::AddHandJets()
{
    if (_handJetTransforms)
        return;
    _handJetTransforms.emplace();
    if (const Object* jet = CutSceneManager::Instance()->HandJetTemplate)
        for (const char* hand : {"HandR", "HandL"})
            if (Object* found = Self().FindNamed(hand))
                _handJetTransforms->push_back(App::Current().World.Instantiate(*jet, *found));
}

void CharacterModel::RemoveHandJets()
{
    for (const Ref<Object>& jet : std::exchange(_handJetTransforms, {}).value_or(std::vector<Ref<Object>>()))
        if (jet)
            jet->Destroy();
}

void CharacterModel::ReplaceLegs(const Object& legsTemplate)
{
    _hasFleetOverseerLegs = true;
    Object& legs = App::Current().World.Instantiate(legsTemplate, *LegsTransform->Parent());
    MechLegsAnimator& events = *legs.Find<MechLegsAnimator>();
    events.OwnerModel = LegsTransform->Find<MechLegsAnimator>()->OwnerModel;
    legs.Find<FourLeggedBalancer>()->CharacterModelTransform = Self();
    LegsTransform->SetActive(false);
    legs.SetActive(true);
    LegsTransform = legs;
    LegsAnimator = legs.Find<Animator>();
    _legBalancer = legs.Find<FourLeggedBalancer>();
}

// Death.

void CharacterModel::DisableItemsOnDeath()
{
    if (SummonSpawnLight)
        SummonSpawnLight->Self().SetActive(false);
    for (const Ref<Object>& object : DeactivateOnDeath)
        if (object)
            object->SetActive(false);
    RemoveHandJets();
}

void CharacterModel::MakeAllCollidersNonTriggers()
{
    if (UsesMindSpaceBodyParts)
    {
        for (BaseBodyPart* part : Self().AllBelow<BaseBodyPart>())
            part->MakeBodyPartSolidOnDeath();
        return;
    }
    for (Volume* volume : Self().AllBelow<Volume>())
    {
        volume->CollisionTrigger = false;
        volume->ChangeCollisionMode(CollisionMode::MeshColliderConvex);
    }
}

// Events of clips.

void CharacterModel::OnSwordSwingStarted()
{
    if (_owner)
        _owner->OnSwordSwingStarted();
}

void CharacterModel::OnDualWieldingSwingStarted()
{
    if (_owner)
        _owner->OnDualWieldingSwingStarted();
}

void CharacterModel::OnSecondaryWeaponSwingStarted()
{
    if (_owner)
        _owner->OnSecondaryWeaponSwingStarted();
}

void CharacterModel::OnSwordCutFinished()
{
    if (_owner)
        _owner->OnSwordCutFinished();
}

void CharacterModel::OnAirCleaveIntroFinished()
{
    if (_owner)
        _owner->OnAirCleaveIntroFinished();
}

void CharacterModel::OnFootAboutToBeDown(bool isRightFoot)
{
    Object* leg = isRightFoot ? LowerLegRight : LowerLegLeft;
    if (!_owner || !_owner->IsUsingMagBoots() || !leg)
        return;
    Object& foot = leg->ChildCount() > 0 ? leg->Child(0) : *leg;
    if (AttackManager* attacks = AttackManager::Instance())
        if (Object* effect =
                attacks->CreateMagBootVFX({foot.Position().X, Self().Parent()->Position().Y, foot.Position().Z}))
        {
            effect->SetParent(&foot);
            effect->SetLocalEuler({effect->LocalEuler().X, 0, 0});
        }
    AudioManager::Instance()->PlayAt("MagBootsStep", foot.Position());
}

void CharacterModel::OnFootDown(bool /*isRightFoot*/)
{
    AudioManager& sounds = *AudioManager::Instance();
    if ((_owner && _owner->IsMainPlayer()) || sounds.ShouldPlayLowPrioritySound())
        sounds.PlayAt("FootstepRobot", Position());
}

} // namespace tarnwick
