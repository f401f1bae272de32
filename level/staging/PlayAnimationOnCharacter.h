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

/// Lets an animation drive the robot of its object, an enemy or the player's: how it moves, what it holds, who it is.
/// Most of its methods are for keys; they pass over a robot that is not there, dead, or of no session any more.
class PlayAnimationOnCharacter : public Component, public IDropdownOptions, public ICustomHideFields
{
public:
    // What the editor's lists have chosen. Keys hold what is played.
    std::string UpperBodyAnimation, LegsAnimation;
    /// That half is posed part by part, in place of its animator.
    bool ManualUpperAnimationOn = false, ManualLegsAnimationOn = false;
    /// Its blade cuts, swing or no swing.
    bool ForceWeaponDamageOn = false;
    /// It holds nothing; afterwards it takes a weapon again.
    bool UnequipWeapons = false;

    static void Describe(TypeOf<PlayAnimationOnCharacter>& type);

    // For the animation.
    void PlayUpperAnimation(const std::string& name);
    void PlayLegsAnimation(const std::string& name);
    /// Holds that moment of it.
    void RenderUpperAnimationFrame(const std::string& name, float seconds);
    void RenderLowerAnimationFrame(const std::string& name, float seconds);
    void SetToIdleAnimationLevelEditorPreview();
    void SetChildRotationFromAnimation(bool isUpperBody, const std::string& childName, const Quaternion& rotation);

    // For its keys.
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
    /// The player gets his control back, anybody else his will, and so does who rides on him.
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

    // For the editor.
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
    /// Only one that is alive and in its session.
    FirstPersonMover* actor() const;
    CharacterModel* modelToAnimate() const;
    void setIsMoving(bool value);
    void setIsJumping(bool value);
    void equip(WeaponType weapon);
    void setEyes(bool isPlayer, bool flashes);
    void applyFlags();
    void onRobotAboutToBeReleased(FirstPersonMover* released);

    void addKeyframes(bool ofUpperBody);
    void showKeysOfFrame();
    void onAnimationSelected();
    void onValueChanged(const std::string& fieldName);

    /// An animation has left it in some pose.
    bool _isPosed = false;
    bool _wasWeaponDamageForcedOn = false, _isWithholdingWeapons = false;
};

} // namespace tarnwick
