/*
 * Carries out on a robot what the keys of an animation ask for: poses, movement flags, jetpack,
 * weapons, AI, eye colours and explosions. The robot is looked up again for each call through the
 * object's ICharacterReference, so no pointer to it is kept between calls. The flag fields work
 * differently from the methods: OnLateFrame pushes their current values to the robot, and so does
 * the event sent when a player is released. In the editor, data also runs the other way, as
 * inspector edits become keys and a change of frame writes the keys' values back into the fields.
 */
#include "level/staging/PlayAnimationOnCharacter.h"
#include "ai/AIController.h"
#include "ai/AISwordsmanController.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ICharacterReference.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/ArmorManager.h"

namespace tarnwick
{

// The names given here are repeated as plain strings in showKeysOfFrame, onValueChanged,
// GetDropdownOptions and ShouldHideField. Renaming a field means changing those too, as the
// compiler will not notice a mismatch.
void PlayAnimationOnCharacter::Describe(TypeOf<PlayAnimationOnCharacter>& type)
{
    using Self = PlayAnimationOnCharacter;
    // These two are not marked CanBeAnimated like the flags below. Their values become string keys
    // of two types of their own, PlayUpperAnimation and PlayLegsAnimation, written by
    // onValueChanged.
    type.Field("UpperBodyAnimation", &Self::UpperBodyAnimation).IncludeInLevelEditor();
    type.Field("LegsAnimation", &Self::LegsAnimation).IncludeInLevelEditor();
    type.Field("ManualUpperAnimationOn", &Self::ManualUpperAnimationOn).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("ManualLegsAnimationOn", &Self::ManualLegsAnimationOn).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("ForceWeaponDamageOn", &Self::ForceWeaponDamageOn).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("UnequipWeapons", &Self::UnequipWeapons).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Method("AddUpperBodyKeyframes", &Self::AddUpperBodyKeyframes).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Method("AddLowerBodyKeyframes", &Self::AddLowerBodyKeyframes).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Method("ReturnToIdle", &Self::ReturnToIdle).CallFromAnimation();
    type.Method("SetIsMoving", &Self::SetIsMoving).CallFromAnimation();
    type.Method("UnsetIsMoving", &Self::UnsetIsMoving).CallFromAnimation();
    type.Method("SetIsJumping", &Self::SetIsJumping).CallFromAnimation();
    type.Method("UnsetIsJumping", &Self::UnsetIsJumping).CallFromAnimation();
    type.Method("SetIsFalling", &Self::SetIsFalling).CallFromAnimation();
    type.Method("UnsetIsFalling", &Self::UnsetIsFalling).CallFromAnimation();
    type.Method("SetJetpackEnabled", &Self::SetJetpackEnabled).CallFromAnimation();
    type.Method("SetJetpackDisabled", &Self::SetJetpackDisabled).CallFromAnimation();
    type.Method("ActivateAI", &Self::ActivateAI).CallFromAnimation();
    type.Method("DisableAI", &Self::DisableAI).CallFromAnimation();
    type.Method("UnequipWeapon", &Self::UnequipWeapon).CallFromAnimation();
    type.Method("TryEquipWeapon", &Self::TryEquipWeapon).CallFromAnimation();
    type.Method("EquipSword", &Self::EquipSword).CallFromAnimation();
    type.Method("EquipBow", &Self::EquipBow).CallFromAnimation();
    type.Method("EquipHammer", &Self::EquipHammer).CallFromAnimation();
    type.Method("EquipSpear", &Self::EquipSpear).CallFromAnimation();
    type.Method("Explode", &Self::Explode).CallFromAnimation();
    type.Method("ExplodeAllBodyParts", &Self::ExplodeAllBodyParts).CallFromAnimation();
    type.Method("EyeColorBlue", &Self::EyeColorBlue).CallFromAnimation();
    type.Method("EyeColorRed", &Self::EyeColorRed).CallFromAnimation();
    type.Method("EyeColorRedNoFlash", &Self::EyeColorRedNoFlash).CallFromAnimation();
    type.Method("AddHandJets", &Self::AddHandJets).CallFromAnimation();
    type.Method("RemoveHandJets", &Self::RemoveHandJets).CallFromAnimation();
    type.Method("ApplyArmor", &Self::ApplyArmor).CallFromAnimation();
}

// Registers for different events depending on the mode. In play, only the release of a player
// matters, while in the editor the component must follow the inspector, the timeline and the
// selection.
void PlayAnimationOnCharacter::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    if (!GameModeManager::IsInLevelEditor())
    {
        // Gives the flags one more chance to reach the robot before it is let go, since a flag
        // changed in the same frame would otherwise wait for OnLateFrame, when the robot may no
        // longer be found.
        events.AddEventListener(GlobalEvents::PlayerAnimatorAboutToReleasePlayer, this,
                                &PlayAnimationOnCharacter::onRobotAboutToBeReleased);
        return;
    }
    // Since onValueChanged is registered only here, on an existing ObjectPlacedInLevel, it can
    // dereference the result of its own lookup without a check.
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->AddValueChangedListener({this, &PlayAnimationOnCharacter::onValueChanged});
    for (Event<> changed :
         {GlobalEvents::LevelEditorAnimationCurrentFrameChanged, GlobalEvents::LevelEditorSelectionChanged})
        events.AddEventListener(changed, this, &PlayAnimationOnCharacter::showKeysOfFrame);
    events.AddEventListener(GlobalEvents::LevelEditorAnimationSelectionChanged, this,
                            &PlayAnimationOnCharacter::onAnimationSelected);
}

// --- Its robot, which may appear later and disappear earlier ---

Character* PlayAnimationOnCharacter::character() const
{
    // A reference can exist while its robot does not, so callers must expect null in both cases.
    ICharacterReference* reference = Find<ICharacterReference>();
    return reference ? reference->GetCharacter() : nullptr;
}

FirstPersonMover* PlayAnimationOnCharacter::robot() const
{
    // Gives null for a character that is not a FirstPersonMover, even where character() finds one.
    ICharacterReference* reference = Find<ICharacterReference>();
    return reference ? reference->GetFirstPersonMover() : nullptr;
}

// Used by the keys that steer movement and AI. Code that must also work on a robot outside a
// session, such as the one shown in the editor, starts from robot() instead.
FirstPersonMover* PlayAnimationOnCharacter::actor() const
{
    FirstPersonMover* found = robot();
    return found && found->IsAttachedAndAlive() ? found : nullptr;
}

// Finds the model for playing or rendering an animation by name. The robot must be alive in either
// mode, but being detached rules it out only in play, so that the editor can still preview poses.
// The model itself may be null, which is why callers test the result.
CharacterModel* PlayAnimationOnCharacter::modelToAnimate() const
{
    const FirstPersonMover* found = robot();
    const bool mayMove = found && found->IsAlive() && (GameModeManager::IsInLevelEditor() || !found->IsDetached());
    return mayMove ? found->GetCharacterModel() : nullptr;
}

// --- Called by animations ---

namespace
{
/// The names come from levels, and not every type of robot has every animation.
bool hasAnimation(Animator* mover, const std::string& name)
{
    // A missing animator is treated like a missing animation. Callers put this check last in their
    // conditions, so the warning is logged only when the animation would otherwise have been
    // played.
    if (mover && mover->Has(name))
        return true;
    TheLog().Warning("A level's animation tells a robot to play '" + name + "', which that robot does not have.");
    return false;
}
} // namespace

void PlayAnimationOnCharacter::PlayUpperAnimation(const std::string& name)
{
    // The model is tested before hasAnimation because the argument already reads its animator.
    if (CharacterModel* model = modelToAnimate(); model && hasAnimation(model->UpperAnimator, name))
    {
        model->CrossFadeUpper(name, CharacterAnimationManager::Instance()->CrossfadeDurationFromAnimation);
        // Remembered so that onAnimationSelected knows there is a pose to undo. It stays false if
        // the animation was refused.
        _isPosed = true;
    }
}

void PlayAnimationOnCharacter::PlayLegsAnimation(const std::string& name)
{
    if (CharacterModel* model = modelToAnimate(); model && hasAnimation(model->LegsAnimator, name))
    {
        model->CrossFadeLegs(name, CharacterAnimationManager::Instance()->CrossfadeDurationFromAnimation);
        _isPosed = true;
    }
}

// Shows one moment of an animation, without a cross-fade. While the upper body is in manual mode
// nothing happens, as its pose then comes from the rotations of single parts, which a rendered
// frame would compete with.
void PlayAnimationOnCharacter::RenderUpperAnimationFrame(const std::string& name, float seconds)
{
    if (CharacterModel* model = modelToAnimate();
        model && !ManualUpperAnimationOn && hasAnimation(model->UpperAnimator, name))
    {
        model->RenderUpperAnimationFrame(name, seconds);
        _isPosed = true;
    }
}

void PlayAnimationOnCharacter::RenderLowerAnimationFrame(const std::string& name, float seconds)
{
    // The legs have a manual flag of their own, so one half can be posed by hand while the other
    // still follows its animation.
    if (CharacterModel* model = modelToAnimate();
        model && !ManualLegsAnimationOn && hasAnimation(model->LegsAnimator, name))
    {
        model->RenderLowerAnimationFrame(name, seconds);
        _isPosed = true;
    }
}

// Starts from robot() rather than modelToAnimate(), so a dead or detached robot is reset as well.
// A half in manual mode keeps its pose. With only ManualUpperAnimationOn set, for example, the
// legs go to idle and the upper body stays as it is.
void PlayAnimationOnCharacter::SetToIdleAnimationLevelEditorPreview()
{
    FirstPersonMover* found = robot();
    CharacterModel* model = found ? found->GetCharacterModel() : nullptr;
    if (model && !ManualUpperAnimationOn)
        model->PlayUpper("Idle_Sword");
    if (model && !ManualLegsAnimationOn)
        model->PlayLegs("Idle");
}

// Turns a single body part, the counterpart of the keys made by addKeyframes. It depends neither
// on the manual flags nor on the robot being alive, only on there being a model.
void PlayAnimationOnCharacter::SetChildRotationFromAnimation(bool isUpperBody, const std::string& childName,
                                                             const Quaternion& rotation)
{
    if (FirstPersonMover* found = robot(); found && found->HasCharacterModel())
    {
        found->GetCharacterModel()->SetChildRotationFromAnimation(isUpperBody, childName, rotation);
        _isPosed = true;
    }
}

// --- Called by keys ---

void PlayAnimationOnCharacter::ReturnToIdle()
{
    // Affects the upper body only; the legs keep whatever they are playing.
    if (FirstPersonMover* found = actor())
        found->CrossfadeUpperAnimationToIdle();
}

void PlayAnimationOnCharacter::setIsMoving(bool value)
{
    FirstPersonMover* found = actor();
    if (!found || !found->HasCharacterModel())
        return;
    // Both animators have their own copy of this bool and must agree, or the legs would walk while
    // the upper body stands, or the reverse.
    found->GetCharacterModel()->SetUpperBool("IsMoving", value);
    found->GetCharacterModel()->SetLegsBool("IsMoving", value);
}

void PlayAnimationOnCharacter::setIsJumping(bool value)
{
    if (FirstPersonMover* found = actor())
        found->SetIsJumpingBools(value);
}

void PlayAnimationOnCharacter::SetIsFalling()
{
    if (FirstPersonMover* found = actor())
        found->SendFalling({}, 0, 1, 0.5f, nullptr);
}

void PlayAnimationOnCharacter::UnsetIsFalling()
{
    // Clears the bools only, whereas SetIsFalling goes through SendFalling.
    if (FirstPersonMover* found = actor())
        found->SetFallingBools(false);
}

void PlayAnimationOnCharacter::SetJetpackEnabled()
{
    // Engaging needs the upgrade, so this key has no effect on a robot without a jetpack.
    // SetJetpackDisabled asks for no upgrade and can therefore be sent to any robot.
    if (FirstPersonMover* found = robot(); found && found->HasUpgrade(UpgradeType::Jetpack))
        found->SetJetpackEngaged(true);
}

void PlayAnimationOnCharacter::SetJetpackDisabled()
{
    if (FirstPersonMover* found = robot())
        found->SetJetpackEngaged(false);
}

void PlayAnimationOnCharacter::ActivateAI()
{
    FirstPersonMover* found = actor();
    if (!found)
        return;
    // The main player's robot gets its input back instead of an AI. Returning here also keeps the
    // loop below from touching its rider.
    if (found->IsMainPlayer())
    {
        found->EnableMainPlayerInput(true);
        DispatchEvent(GlobalEvents::PlayerInputEnabledFromAnimation);
        return;
    }
    // The second entry is null when nobody is riding, and a rider may lack an AIController, so
    // both are tested for each entry.
    for (FirstPersonMover* one : {found, found->GetCharacterRidingUs()})
        if (AIController* ai = one ? one->GetAIController() : nullptr)
        {
            ai->SetEnabled(true);
            // Cleared together with enabling, so that the AI ends up in the same state whether or
            // not it was waiting for a trigger.
            ai->SetWaitingOnTrigger(false);
        }
}

void PlayAnimationOnCharacter::DisableAI()
{
    FirstPersonMover* found = actor();
    // Unlike ActivateAI, which gives the player input, this leaves the main player alone: a
    // DisableAI key does not take input away.
    if (!found || found->IsMainPlayer())
        return;
    for (FirstPersonMover* one : {found, found->GetCharacterRidingUs()})
        if (one)
            one->DisableAI();
}

void PlayAnimationOnCharacter::equip(WeaponType weapon)
{
    // Asks for the weapon without checking that the robot has it. TryEquipWeapon therefore reads
    // the equipped type back after each attempt.
    if (FirstPersonMover* found = robot())
        found->SetEquippedWeaponType(weapon, true);
}

void PlayAnimationOnCharacter::UnequipWeapon()
{
    if (FirstPersonMover* found = robot())
        found->SetEquippedWeaponType(WeaponType::None, false);
}

// Puts some weapon into the robot's hands, preferably the one its AI fights with. Also called by
// applyFlags when UnequipWeapons is turned off.
void PlayAnimationOnCharacter::TryEquipWeapon()
{
    FirstPersonMover* found = robot();
    if (!found)
        return;
    // Goes first and without looking at what is held, so the AI's own weapon wins over the fixed
    // order below.
    if (const AISwordsmanController* ai = found->Find<AISwordsmanController>())
        equip(ai->EquippedWeapon);
    // The equipped type is read again for each entry, so the first weapon that is accepted ends
    // the search. If Sword leaves the type at None and Bow does not, the five entries after Bow
    // are passed over. A robot that already holds something skips all seven.
    for (WeaponType weapon : {WeaponType::Sword, WeaponType::Bow, WeaponType::Hammer, WeaponType::Spear,
                              WeaponType::Grenade, WeaponType::DualSword, WeaponType::DualHammer})
        if (found->GetEquippedWeaponType() == WeaponType::None)
            equip(weapon);
}

void PlayAnimationOnCharacter::Explode()
{
    // Goes through character(), so that it also reaches characters for which robot() gives null.
    if (Character* found = character())
        found->ExplodeCharacter();
}

void PlayAnimationOnCharacter::ExplodeAllBodyParts()
{
    if (Character* found = character())
        found->ExplodeAllBodyParts();
}

void PlayAnimationOnCharacter::EyeColorBlue()
{
    if (FirstPersonMover* found = robot())
        found->ReplaceEyeColorWithPlayerColor(true);
}

void PlayAnimationOnCharacter::EyeColorRed()
{
    if (FirstPersonMover* found = robot())
        found->ReplaceEyeColorWithEnemyColor(true);
}

void PlayAnimationOnCharacter::EyeColorRedNoFlash()
{
    // Passing false is the only difference from EyeColorRed.
    if (FirstPersonMover* found = robot())
        found->ReplaceEyeColorWithEnemyColor(false);
}

void PlayAnimationOnCharacter::AddHandJets()
{
    if (FirstPersonMover* found = robot(); found && found->HasCharacterModel())
        found->GetCharacterModel()->AddHandJets();
}

void PlayAnimationOnCharacter::RemoveHandJets()
{
    if (FirstPersonMover* found = robot(); found && found->HasCharacterModel())
        found->GetCharacterModel()->RemoveHandJets();
}

void PlayAnimationOnCharacter::ApplyArmor()
{
    // Requires a living robot with a model, where the other changes of appearance above ask for
    // less.
    if (FirstPersonMover* found = robot(); found && found->HasCharacterModel() && found->IsAlive())
        ArmorManager::Instance()->ApplyArmorTo(*found, true);
}

// --- Flags, applied in every frame ---

void PlayAnimationOnCharacter::OnLateFrame() { applyFlags(); }

// The event is received by each instance in play, whichever robot is released, hence the
// comparison. PlayerAnimator sends it before forgetting the robot, so a lookup that goes through
// it still succeeds here.
void PlayAnimationOnCharacter::onRobotAboutToBeReleased(FirstPersonMover* released)
{
    if (released == robot())
        applyFlags();
}

// Brings the robot in line with the flag fields. It runs every frame, so it must be harmless to
// repeat: damage and weapons compare with what was done last time, while the manual flags are
// simply passed on.
void PlayAnimationOnCharacter::applyFlags()
{
    FirstPersonMover* found = robot();
    if (!found)
        return;
    found->SetManualUpperAnimationEnabled(ManualUpperAnimationOn);
    found->SetManualLegsAnimationEnabled(ManualLegsAnimationOn);
    // Passes the flag on while it is set and once more after it is cleared. For frames with on,
    // on, off, off the calls are true, true, false and none, so a robot that is not being forced
    // is otherwise left to its own damage handling.
    if (ForceWeaponDamageOn || _wasWeaponDamageForcedOn)
        found->SetMeleeWeaponDamageForcedActiveFromAnimation(ForceWeaponDamageOn);
    // Must come after the test above, which needs the value of the previous frame.
    _wasWeaponDamageForcedOn = ForceWeaponDamageOn;
    if (UnequipWeapons)
    {
        // Checked in every frame, so a weapon taken up while the flag is set is put away again in
        // the next one.
        if (found->GetEquippedWeaponType() != WeaponType::None)
            UnequipWeapon();
        // Set even if the hands were already empty. The exchange in the other branch clears it, so
        // TryEquipWeapon runs once when the flag goes off and not in every later frame.
        _isWithholdingWeapons = true;
    }
    else if (std::exchange(_isWithholdingWeapons, false))
        TryEquipWeapon();
}

// --- In the editor ---

void PlayAnimationOnCharacter::addKeyframes(bool ofUpperBody)
{
    FirstPersonMover* found = robot();
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    // All of these are needed before the first key is written, so a failure adds no keys at all.
    if (!found || !placed || !found->HasCharacterModel() || !animations.HasSelectedAnimation())
        return;
    CharacterModel& model = *found->GetCharacterModel();
    const CharacterAnimationManager& parts = *CharacterAnimationManager::Instance();
    // Writes the current rotation of each listed part as a key. Parts this model lacks are
    // skipped, as the lists are shared by all robots.
    for (const std::string& part : ofUpperBody ? parts.UpperBodyPartNames : parts.LegsBodyPartNames)
        if (model.HasChildBodyPart(part))
            animations.AddOrUpdateChildRotationKeyFrame(*placed, part, model.GetChildRotationForBodypart(part).Euler(),
                                                        ofUpperBody);
}

void PlayAnimationOnCharacter::showKeysOfFrame()
{
    const LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (!placed || !animations.HasSelectedAnimation())
        return;
    // Pairs each field with the type of key that feeds it. Setting the value as coming from the
    // animation lets onValueChanged recognise and ignore it; otherwise, moving along the timeline
    // would create keys.
    for (auto [field, type] : {std::pair("UpperBodyAnimation", AnimatedPropertyType::PlayUpperAnimation),
                               std::pair("LegsAnimation", AnimatedPropertyType::PlayLegsAnimation)})
        placed->SetStringValueFromAnimation("PlayAnimationOnCharacter", field,
                                            animations.GetStringValueForSelectedAnimation(*placed, type));
    // Sent after both fields are set, so listeners see them together.
    DispatchEvent(GlobalEvents::LevelEditorAnimationPreviewInspectorValuesChanged);
}

/// The previously selected animation has restored everything else.
void PlayAnimationOnCharacter::onAnimationSelected()
{
    // Clears the flag while reading it, so idle is restored once per pose. A robot that no
    // animation has posed is left alone.
    if (std::exchange(_isPosed, false))
        SetToIdleAnimationLevelEditorPreview();
}

void PlayAnimationOnCharacter::onValueChanged(const std::string& fieldName)
{
    ObjectPlacedInLevel& placed = *Find<ObjectPlacedInLevel>();
    // The change came from showKeysOfFrame, not from the user, and must not be written back as a
    // key.
    if (placed.IsTakingValuesFromAnimation())
        return;
    LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    // An empty selection neither adds a key nor plays anything.
    if (fieldName == "UpperBodyAnimation" && !UpperBodyAnimation.empty())
    {
        animations.AddOrUpdateStringKeyframe(placed, UpperBodyAnimation, AnimatedPropertyType::PlayUpperAnimation);
        // Plays the choice at once as a preview, after the key is stored.
        PlayUpperAnimation(UpperBodyAnimation);
    }
    else if (fieldName == "LegsAnimation" && !LegsAnimation.empty())
    {
        animations.AddOrUpdateStringKeyframe(placed, LegsAnimation, AnimatedPropertyType::PlayLegsAnimation);
        PlayLegsAnimation(LegsAnimation);
    }
}

std::vector<DropdownOptionData> PlayAnimationOnCharacter::GetDropdownOptions(const std::string& fieldName)
{
    const CharacterAnimationManager& animations = *CharacterAnimationManager::Instance();
    // Only the two animation fields have lists. Another name means the caller and Describe
    // disagree, which is reported loudly instead of with an empty list.
    if (fieldName != "UpperBodyAnimation" && fieldName != "LegsAnimation")
        throw std::logic_error("Unknown fieldName: " + fieldName);
    return GetOptionsData(fieldName == "LegsAnimation" ? animations.LegsAnimationNames
                                                       : animations.UpperAnimationNames);
}

bool PlayAnimationOnCharacter::ShouldShowDropdownOptions(const std::string&)
{
    // Without a selected animation there is nothing to receive the key that a choice would create.
    return LevelEditorAnimationManager::Instance()->HasSelectedAnimation();
}

bool PlayAnimationOnCharacter::ShouldHideField(const std::string& fieldName)
{
    // Hides just the two manual flags; the remaining fields stay visible without a selected
    // animation.
    return (fieldName == "ManualUpperAnimationOn" || fieldName == "ManualLegsAnimationOn") &&
           !LevelEditorAnimationManager::Instance()->HasSelectedAnimation();
}

} // namespace tarnwick
