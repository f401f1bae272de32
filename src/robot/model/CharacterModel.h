#pragma once
#include "combat/WeaponType.h"
#include "engine/animation/Animator.h"
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Light.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"
#include "robot/model/Gait.h"
#include <map>

namespace tarnwick
{

class Character;
class FirstPersonMover;
class FourLeggedBalancer;
class JetpackVFX;
class KickTriggerProbe;
class MechBodyPart;
class MeleeImpactArea;
class WeaponModel;

/// The visible body of a two-legged robot, and how it moves. All its animations go through this class. The robot
/// carries it as a child, and detaches it when it dies. Its template names the points that other code needs on a robot:
/// where a flame comes out of its mouth, where a rider sits.
///
/// The upper body and the legs have separate animators, which know nothing of each other. Clips and code share the
/// body:
///
///   Model            code: turns towards where it walks, and sets the height
///     Legs           leg clips: how the hips move
///       Hips         code, while it dangles
///     Spine          code: has the same position and rotation as Legs
///       Aim          code: looks up and down, and straight ahead when the legs do not
///         Torso …    upper-body clips
class CharacterModel : public Component
{
public:
    Ref<Animator> UpperAnimator;
    Ref<Animator> LegsAnimator;
    Ref<Object> HipsTransform, TorsoTransform, SpineTransform;
    Ref<MechBodyPart> TorsoBodyPart;
    /// Has the MechLegsAnimator, and the balancer of four-legged robots.
    Ref<Object> LegsTransform;
    /// Its collider pushes loose objects out of the way. Clips lower the whole robot by raising this object.
    Ref<Object> FloorCollider;
    Ref<Object> LowerLegRight, LowerLegLeft;
    Ref<Object> MouthSpawnPoint, ChestSpawnPoint, BombSpawnPoint, SummonAllySpawnPoint;
    /// Where a robot sits that rides on this one.
    Ref<Object> RiderContainer;
    /// Where name tags are attached.
    Ref<Object> HeadTopAttachPoint;
    /// The pattern colours in the template's voxels. The second one is Clear() if there is none.
    Colour PatternColor = Colour::Clear(), SecondPatternColor = Colour::Clear();
    /// The favourite colour until another one is set.
    Colour DefaultPatternOverrideColor = Colour::Clear();
    /// In modes where robots have the colours of their players, these colours are replaced.
    std::vector<Colour> MultiplayerColorsToOverride;
    /// If set, only the hue of these colours is replaced.
    bool MultiplayerColorPreservesLuminocity = false;
    Ref<Object> CenterOfChestOverride;
    Ref<Light> SummonSpawnLight;
    Ref<Object> ShockwaveSpawnPoint;
    /// How far above the neck the vital part of the head begins, in voxels.
    int HeadLethalDamageOffsetFromNeck = 3;
    bool UsesMindSpaceBodyParts = false;
    /// Weapons in a severed hand become null once the hand has been cleared away.
    std::vector<Ref<WeaponModel>> WeaponModels;
    Ref<Object> ArrowHolder;
    Ref<tarnwick::JetpackVFX> JetpackVFX;
    std::vector<Ref<Object>> DeactivateOnDeath, DeactivateOnFlameBreath;
    Ref<Object> ConstructionProps;

    static void Describe(TypeOf<CharacterModel>& type);

    /// The first call that a robot makes to a new model.
    void SetOwner(FirstPersonMover& owner);
    FirstPersonMover* GetOwner() const { return _owner; }
    /// Returns the first weapon of that type, or null if the model has none.
    WeaponModel* GetWeaponModel(WeaponType weaponType) const;
    bool IsWeaponModelVisibleAndNotDropped(WeaponType weaponType) const;
    bool HasFleetOverseerLegs() const { return _hasFleetOverseerLegs; }
    /// If true, the balancer of its legs determines its height.
    bool IsBalancedOnFourLegs() const { return _legBalancer; }
    Vector3 GetCenterOfChestPosition() const;
    Colour GetFavouriteColor() const
    {
        return _hasSetPatternOverride ? _patternColorOverride : DefaultPatternOverrideColor;
    }
    std::vector<Ref<Object>> GetArmorTemplatesUsed() const;

    // Animations, identified by the names of their states. The robot is notified of each one that starts. Calls for an
    // animator that does not exist are ignored.
    std::shared_ptr<AnimatorController> GetUpperAnimationController() const;
    std::shared_ptr<AnimatorController> GetLowerAnimationController() const;
    void SetUpperAnimator(const std::shared_ptr<AnimatorController>& animationController);
    /// While this is set, SetUpperAnimator does nothing, because something else controls the upper body.
    void SetUpperAnimatorSettingDisabled(bool value) { _upperAnimatorSettingDisabled = value; }
    /// `normalizedTime` is where to start: 0 is the start of the clip, 1 its end.
    void PlayUpper(std::string_view animationName, float normalizedTime = 0);
    void PlayLegs(std::string_view animationName, float normalizedTime = 0);
    void CrossFadeUpper(std::string_view animationName, float fadeDurationSeconds);
    void CrossFadeLegs(std::string_view animationName, float fadeDurationSeconds);
    /// For animations that started on another peer some time ago. The clip's first event is never skipped.
    void PlayUpperWithTimeSkipped(std::string_view animationName, float secondsToSkip, bool logErrorForMissingTimeInfo);
    void PlayLegsWithTimeSkipped(std::string_view animationName, float secondsToSkip, bool logErrorForMissingTimeInfo);
    /// Freezes the animation at this moment. If the moment is past its end, the body plays its idle animation.
    void RenderUpperAnimationFrame(std::string_view animationName, float timeSinceAnimationStart);
    void RenderLowerAnimationFrame(std::string_view animationName, float timeSinceAnimationStart);
    void SetUpperBool(std::string_view property, bool value);
    void SetUpperFloat(std::string_view property, float value);
    void SetLegsBool(std::string_view property, bool value);
    void SetLegsFloat(std::string_view property, float value);
    bool GetLegsBool(std::string_view property) const;
    void PauseLower();
    void ResumeLower();

    // Manual posing, which disables the animator of that half of the body.
    bool IsManualUpperAnimationEnabled() const { return _isManualUpperAnimationEnabled; }
    bool IsManualLegsAnimationEnabled() const { return _isManualLegsAnimationEnabled; }
    void SetManualUpperAnimationEnabled(bool animationIsManual);
    void SetManualLegsAnimationEnabled(bool animationIsManual);
    void SetChildRotationFromAnimation(bool isUpperBody, const std::string& childName,
                                       const Quaternion& quaternionValue);
    bool HasChildBodyPart(const std::string& bodyPartName);
    /// Only valid for names that HasChildBodyPart has found.
    Quaternion GetChildRotationForBodypart(const std::string& bodyPartName) const;

    // Weapons.
    void AddCharacterImmuneToWeapons(Character& character);
    void RemoveCharacterImmuneToWeapons(Character& character);
    void SetAllWeaponModelsInactive();
    std::vector<WeaponModel*> ShowAllWeaponModelsForType(WeaponType weaponType);
    void DropAllWeaponModels();
    void DropSword();

    // Kicks. The probes are volumes on its limbs that are active during a kick.
    virtual void CreateKickProbes(float kickProbeScale);
    void SetRightLegKickProbeEnabled(bool value);
    void SetLeftLegKickProbeEnabled(bool value);
    void SetShieldKickProbeEnabled(bool value);
    virtual void DisableAllKickProbes();
    bool IsKickProbeActive() const;
    virtual Vector3 GetActiveKickProbePosition() const;
    /// Makes its feet break what it lands on.
    void EnableFeetShatterProbes();
    void DisableFeetShatterProbes();

    // Appearance.
    void HideAllBodyPartsandArmor();
    void ShowAllHiddenBodyPartsAndArmor();
    bool IsModelTemporarilyHidden() const { return _temporarilyHiddenObjects.has_value(); }
    void OnAttemptedToAddArmorPieces();
    void OverridePatternColor(const Colour& newColor, bool forceMultiplayerHSBReplacement);
    void SetObjectPusherActive(bool active);
    void DestroyConstructionProps();
    void SetFlameBreathDeactivationObjectsVisible(bool visible);
    void AddHandJets();
    void RemoveHandJets();
    void ReplaceLegs(const Object& legsTemplate);

    // Called in this order when the robot has died.
    void DisableItemsOnDeath();
    void MakeAllCollidersNonTriggers();
    virtual void OnCharacterDied() { _isCharacterDead = true; }

    // Events of clips, forwarded by UpperBodyAnimator and MechLegsAnimator.
    void OnSwordSwingStarted();
    void OnDualWieldingSwingStarted();
    void OnSecondaryWeaponSwingStarted();
    void OnSwordCutFinished();
    void OnAirCleaveIntroFinished();
    void OnFootAboutToBeDown(bool isRightFoot);
    void OnFootDown(bool isRightFoot);

    void OnPhysicsStep() override;

protected:
    /// Returns an inactive copy of the template below `parent`, or null without a template.
    Ref<KickTriggerProbe> createKickProbe(Object* probeTemplate, Object* parent, float scale) const;

private:
    /// One half of the body, for the functions that exist for both halves.
    struct Half
    {
        Animator* Mover;
        const char* Idle;
        const char* Caller;
        void (FirstPersonMover::*Told)(const std::string&);
    };
    Half upper() const;
    Half legs() const;
    void notifyOwner(const Half& half, std::string_view animationName) const;
    bool isKeptFrom(const Half& half, std::string_view animationName) const;
    void play(const Half& half, std::string_view animationName, float normalizedTime) const;
    void crossFade(const Half& half, std::string_view animationName, float fadeDurationSeconds) const;
    void playWithTimeSkipped(const Half& half, std::string_view animationName, float secondsToSkip,
                             bool logErrorForMissingTimeInfo) const;
    void renderFrame(const Half& half, std::string_view animationName, float timeSinceAnimationStart) const;
    std::vector<WeaponModel*> weapons() const;
    Object* findBodyPart(const std::string& name, Object& below);
    template <class T>
    void hideAll();

    Ref<FirstPersonMover> _owner;
    Ref<KickTriggerProbe> _kickProbeRight, _kickProbeLeft, _kickProbeShield;
    bool _isRightKickProbeActive = false, _isLeftKickProbeActive = false, _isShieldKickProbeActive = false;
    std::vector<Ref<MeleeImpactArea>> _feetShatterProbes;
    bool _upperAnimatorSettingDisabled = false;
    Colour _patternColorOverride;
    bool _hasSetPatternOverride = false;
    std::optional<std::vector<Ref<Object>>> _temporarilyHiddenObjects;
    bool _hasFleetOverseerLegs = false;
    bool _isManualUpperAnimationEnabled = false, _isManualLegsAnimationEnabled = false;
    /// By name. null for names that were not found.
    std::map<std::string, Ref<Object>> _bodypartAnimationTransforms;
    Ref<FourLeggedBalancer> _legBalancer;
    bool _isCharacterDead = false;
    Gait _gait;
    std::optional<std::vector<Ref<Object>>> _handJetTransforms;
};

} // namespace tarnwick
