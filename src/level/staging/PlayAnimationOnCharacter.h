#pragma once
#include "combat/WeaponType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class Character;
class CharacterModel;
class FirstPersonMover;
class ICharacterReference;

/// Lets an animation control the robot of its object, which may be an enemy or the player's: how it moves, what it
/// holds, what it looks like. Most methods are called by keys. They do nothing if the robot is missing, dead or no
/// longer part of a session.
class PlayAnimationOnCharacter : public Component, public IDropdownOptions, public ICustomHideFields
{
public:
    // The selections in the editor's lists. What is actually played is stored in the keys.
    std::string UpperBodyAnimation, LegsAnimation;
    /// Poses that half of the body part by part, instead of with its animator.
    bool ManualUpperAnimationOn = false, ManualLegsAnimationOn = false;
    /// If true, its blade cuts even when it is not swung.
    bool ForceWeaponDamageOn = false;
    /// The robot holds no weapon while this is set, and takes one again afterwards.
    bool UnequipWeapons = false;

    static void Describe(TypeOf<PlayAnimationOnCharacter>& type);

    // Called by the animation.
    void PlayUpperAnimation(const std::string& name);
    void PlayLegsAnimation(const std::string& name);
    /// Shows a still frame of the animation at that time.
    void RenderUpperAnimationFrame(const std::string& name, float seconds);
    void RenderLowerAnimationFrame(const std::string& name, float seconds);
    void SetToIdleAnimationLevelEditorPreview();
    void SetChildRotationFromAnimation(bool isUpperBody, const std::string& childName, const Quaternion& rotation);

    // Called by keys of the animation.
    void ReturnToIdle();
    void SetIsMoving() { setIsMoving(true); }
    void UnsetIsMoving() { setIsMoving(false); }
    void SetIsJumping() { setIsJumping(true); }
    void UnsetIsJumping() { setIsJumping(false); }
    /// Knocks it down.
    void SetIsFalling();
    void UnsetIsFalling();
    void SetJetpackEnabled();
    void SetJetpackDisabled();
    /// Returns control to the player, or enables the AI of any other robot and of its rider.
    void ActivateAI();
    void DisableAI();
    void UnequipWeapon();
    void TryEquipWeapon();
    void EquipSword() { equip(WeaponType::Sword); }
    void EquipBow() { equip(WeaponType::Bow); }
    void EquipHammer() { equip(WeaponType::Hammer); }
    void EquipSpear() { equip(WeaponType::Spear); }
    void Explode();
    void ExplodeAllBodyParts();
    void EyeColorBlue();
    void EyeColorRed();
    void EyeColorRedNoFlash();
    void AddHandJets();
    void RemoveHandJets();
    void ApplyArmor();

    // Used by the editor.
    void AddUpperBodyKeyframes() { addKeyframes(true); }
    void AddLowerBodyKeyframes() { addKeyframes(false); }
    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string& fieldName) override;
    bool HasDropDownForValue(const std::string&) override { return true; }
    bool ShouldHideField(const std::string& fieldName) override;

    void OnStarted() override;
    void OnLateFrame() override;

private:
    Character* character() const;
    FirstPersonMover* robot() const;
    /// Returns null unless the robot is alive and part of a session.
    FirstPersonMover* actor() const;
    CharacterModel* modelToAnimate() const;
    void setIsMoving(bool value);
    void setIsJumping(bool value);
    void equip(WeaponType weapon);
    void applyFlags();
    void onRobotAboutToBeReleased(FirstPersonMover* released);

    void addKeyframes(bool ofUpperBody);
    void showKeysOfFrame();
    void onAnimationSelected();
    void onValueChanged(const std::string& fieldName);

    /// True if an animation has left it in some pose.
    bool _isPosed = false;
    bool _wasWeaponDamageForcedOn = false, _isWithholdingWeapons = false;
};

} // namespace tarnwick
