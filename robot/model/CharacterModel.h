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

/// What a robot with two legs looks like, and how it moves: the only way to its animations. The robot carries it as a
/// child and gives it up when it dies. Its template names what others look for on a robot: where a flame comes out of
/// its mouth, where a rider sits.
///
/// Upper body and legs have an animator each, which know nothing of one another. Clips and code share the body:
///
///   Model            code: a turn towards where it walks, and its height
///     Legs           legs' clips: how the hips move
///       Hips         code, while it dangles
///     Spine          code: stands and turns as Legs does
///       Aim          code: looks up and down, and straight ahead when the legs do not
///         Torso …    upper body's clips
class CharacterModel : public Component
{
public:
    Ref<Animator> UpperAnimator;
    Ref<Animator> LegsAnimator;
    Ref<Object> HipsTransform, TorsoTransform, SpineTransform;
    Ref<MechBodyPart> TorsoBodyPart;
    /// Carries MechLegsAnimator, and the balancer of four legs.
    Ref<Object> LegsTransform;
    /// Its collider pushes loose things out of the way. Clips lower the whole robot by raising it.
    Ref<Object> FloorCollider;
    Ref<Object> LowerLegRight, LowerLegLeft;
    Ref<Object> MouthSpawnPoint, ChestSpawnPoint, BombSpawnPoint, SummonAllySpawnPoint;
    /// Where a robot sits that rides this one.
    Ref<Object> RiderContainer;
    /// For name tags.
    Ref<Object> HeadTopAttachPoint;
    /// As they stand in the voxels. A second one that is Clear() is none.
    Colour PatternColor = Colour::Clear(), SecondPatternColor = Colour::Clear();
    /// The favourite colour as long as no other was given.
    Colour DefaultPatternOverrideColor = Colour::Clear();
    /// In modes where robots have their players' colours, these make room for them.
    std::vector<Colour> MultiplayerColorsToOverride;
    /// They take the hue alone.
    bool MultiplayerColorPreservesLuminocity = false;
    Ref<Object> CenterOfChestOverride;
    Ref<Light> SummonSpawnLight;
    Ref<Object> ShockwaveSpawnPoint;
    /// In voxels: so far above the neck lies what must stay whole.
    int HeadLethalDamageOffsetFromNeck = 3;
    bool UsesMindSpaceBodyParts = false;
    /// Those in a hand that was cut off are gone when that is cleared away.
    std::vector<Ref<WeaponModel>> WeaponModels;
    Ref<Object> ArrowHolder;
    Ref<tarnwick::JetpackVFX> JetpackVFX;
    std::vector<Ref<Object>> DeactivateOnDeath, DeactivateOnFlameBreath;
    Ref<Object> ConstructionProps;

    static void Describe(TypeOf<CharacterModel>& type);

    /// The robot's first word to a new model.
    void SetOwner(FirstPersonMover& owner);
    FirstPersonMover* GetOwner() const { return _owner; }
    /// The first of that type; none when the model has no such weapon.
    WeaponModel* GetWeaponModel(WeaponType weaponType) const;
    bool IsWeaponModelVisibleAndNotDropped(WeaponType weaponType) const;
    bool HasFleetOverseerLegs() const { return _hasFleetOverseerLegs; }
    /// Their balancer says how high it stands.
    bool IsBalancedOnFourLegs() const { return _legBalancer; }
    Vector3 GetCenterOfChestPosition() const;
    Colour GetFavouriteColor() const
    {
        return _hasSetPatternOverride ? _patternColorOverride : DefaultPatternOverrideColor;
    }
    std::vector<Ref<Object>> GetArmorTemplatesUsed() const;

    // Animations, by the names of their states. The robot hears of each one that is started. What an absent animator
    // is asked to do is not done.
    std::shared_ptr<AnimatorController> GetUpperAnimationController() const;
    std::shared_ptr<AnimatorController> GetLowerAnimationController() const;
    void SetUpperAnimator(const std::shared_ptr<AnimatorController>& animationController);
    /// While true, SetUpperAnimator changes nothing: somebody else has the upper body.
    void SetUpperAnimatorSettingDisabled(bool value) { _upperAnimatorSettingDisabled = value; }
    /// `normalizedTime` counts in lengths of the clip.
    void PlayUpper(std::string_view animationName, float normalizedTime = 0);
    void PlayLegs(std::string_view animationName, float normalizedTime = 0);
    void CrossFadeUpper(std::string_view animationName, float fadeDurationSeconds);
    void CrossFadeLegs(std::string_view animationName, float fadeDurationSeconds);
    /// For what began on another peer some time ago.
    void PlayUpperWithTimeSkipped(std::string_view animationName, float secondsToSkip, bool logErrorForMissingTimeInfo);
    void PlayLegsWithTimeSkipped(std::string_view animationName, float secondsToSkip, bool logErrorForMissingTimeInfo);
    /// Holds one moment of it. Past its end the body stands idle.
    void RenderUpperAnimationFrame(std::string_view animationName, float timeSinceAnimationStart);
    void RenderLowerAnimationFrame(std::string_view animationName, float timeSinceAnimationStart);
    void SetUpperBool(std::string_view property, bool value);
    void SetUpperFloat(std::string_view property, float value);
    void SetLegsBool(std::string_view property, bool value);
    void SetLegsFloat(std::string_view property, float value);
    bool GetLegsBool(std::string_view property) const;
    void PauseLower();
    void ResumeLower();

    // Posing by hand: that half's animator then rests.
    bool IsManualUpperAnimationEnabled() const { return _isManualUpperAnimationEnabled; }
    bool IsManualLegsAnimationEnabled() const { return _isManualLegsAnimationEnabled; }
    void SetManualUpperAnimationEnabled(bool animationIsManual);
    void SetManualLegsAnimationEnabled(bool animationIsManual);
    void SetChildRotationFromAnimation(bool isUpperBody, const std::string& childName,
                                       const Quaternion& quaternionValue);
    bool HasChildBodyPart(const std::string& bodyPartName);
    /// Only for what HasChildBodyPart knows.
    Quaternion GetChildRotationForBodypart(const std::string& bodyPartName) const;

    // Weapons.
    void AddCharacterImmuneToWeapons(Character& character);
    void RemoveCharacterImmuneToWeapons(Character& character);
    void SetAllWeaponModelsInactive();
    std::vector<WeaponModel*> ShowAllWeaponModelsForType(WeaponType weaponType);
    void DropAllWeaponModels();
    void DropSword();

    // Kicks: volumes on its limbs that are there while it kicks.
    virtual void CreateKickProbes(float kickProbeScale);
    void SetRightLegKickProbeEnabled(bool value);
    void SetLeftLegKickProbeEnabled(bool value);
    void SetShieldKickProbeEnabled(bool value);
    virtual void DisableAllKickProbes();
    bool IsKickProbeActive() const;
    virtual Vector3 GetActiveKickProbePosition() const;
    /// Its feet break what it lands on.
    void EnableFeetShatterProbes();
    void DisableFeetShatterProbes();

    // Looks.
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

    // The robot has died; in this order.
    void DisableItemsOnDeath();
    void MakeAllCollidersNonTriggers();
    virtual void OnCharacterDied() { _isCharacterDead = true; }

    // What clips tell, by way of UpperBodyAnimator and MechLegsAnimator.
    void OnSwordSwingStarted();
    void OnDualWieldingSwingStarted();
    void OnSecondaryWeaponSwingStarted();
    void OnSwordCutFinished();
    void OnAirCleaveIntroFinished();
    void OnFootAboutToBeDown(bool isRightFoot);
    void OnFootDown(bool isRightFoot);

    void OnPhysicsStep() override;

protected:
    /// A copy below `parent`, switched off; none without a template.
    Ref<KickTriggerProbe> createKickProbe(Object* probeTemplate, Object* parent, float scale) const;

private:
    /// One of the two halves, as the calls that exist for both see it.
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
    /// By name; none for those that were sought in vain.
    std::map<std::string, Ref<Object>> _bodypartAnimationTransforms;
    Ref<FourLeggedBalancer> _legBalancer;
    bool _isCharacterDead = false;
    Gait _gait;
    std::optional<std::vector<Ref<Object>>> _handJetTransforms;
};

} // namespace tarnwick
