#pragma once
#include "combat/WeaponType.h"
#include "engine/physics/CharacterCapsule.h"
#include "net/schema/FPMoveCommand.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/UpgradeType.h"
#include "net/schema/UpgradeTypeAndLevel.h"
#include "robot/character/AttackDirection.h"
#include "robot/character/Character.h"

namespace tarnwick
{

class Ability;
class AnimatorController;
class BlockSwordEvent;
class CharacterModel;
class FireArrowEvent;
class JetpackUpgrade;
class LavaFloor;
class MovingPlatform;
class PlayerInputController;
class RidableCharacter;
class UnbalanceOpponentUpgrade;
class UpgradeCollection;
class UpgradeDescription;
class WeaponModel;
struct CommandStep;
struct EmoteDefinition;
struct Faculties;

/// The robot with two legs: players, most enemies and allies. In each tick the peer that controls it packs its keys
/// into one FPMoveCommand; that command is the whole simulation of the tick, the same on the controller, who predicts,
/// and on the server, whose result corrects him. Everybody else shows what the replicated state says.
///
/// The class itself keeps its life cycle, its model and upgrades, and the order of a command. What it can do, its
/// Faculties do (see humanoid/Faculty.h); the names here hand over to them.
class FirstPersonMover : public Character, public HearsCapsule
{
public:
    // Movement.
    /// From its feet to the middle of the ball that feels for the ground.
    Vector3 CenterOfCharacterOffset;
    /// How far below it the ground may be and still carry it.
    float AdditionalGroundedBuffer = 0;
    float GravityMultiplier = 1;
    Vector3 JumpVelocity;
    /// Seconds after it has run off an edge in which it can still jump.
    float NotGroundedTimeToAllowJump = 0;
    /// Degrees at which it jumps to a place, where nobody says another angle.
    float BigTargetJumpAngle = 0;

    // Turning: degrees for each unit of looking. A positive tilt looks down.
    float CursorRotationSpeedHorizontal = 0, CursorRotationSpeedVertical = 0;
    float MinCameraTilt = 0, MinCameraTiltHammer = 0, MaxCameraTilt = 0;
    /// How far a hammer at rest swings to the side for a degree of turning, and in a second of walking sideways.
    float HammerIdleRightFractionPerRotation = 0, HammerIdleRightFractionPerMoveRight = 0;

    // Fighting.
    /// Of its swings, and of its rest between them.
    float AttackSpeed = 1;
    /// Degrees by which a rider's chest turns into a stroke.
    float RidingTorsoAttackOffset = 0;
    /// Moves its upper body while it holds a sword, a bow or nothing, in place of the usual controller.
    std::shared_ptr<AnimatorController> OverrideDefaultUpperBodyAnimator;
    bool IsMindSpaceCharacter = false;
    /// Of the sound with which its weapon meets a wall.
    float WeaponEnvironmentImpactPitch = 1;
    /// It does not stagger when its armour breaks.
    bool DisableArmorShatterReaction = false;
    /// Seconds that a kick lasts, or a blow with the shield.
    float KickAnimationDuration = 0;
    /// The speed at which it bounces off whom it kicks.
    float KickVelocityMagnitude = 0;

    // Being knocked down.
    bool CannotFallOver = false;
    /// Seconds before it may get up.
    float KickedTimeToStayDown = 0, KickedTimeToStayDownMultiplayer = 0;
    /// How fast and how far a wound pushes it.
    float VelocityKnockbackOnImpact = 0, DistanceToKnockback = 0;

    // Body.
    Ref<CharacterModel> CharacterModelTemplate;
    /// How much of the height of the model's floor it follows.
    float FloorColliderOffserMultiplier = 1;
    bool ScaleKickProbesWithCharacter = false;
    /// Damage low in the head kills it.
    bool KillOnHeadDamage = false;
    int MinHeadVoxelsDamagedForDeath = 0;
    /// 0: no number is enough.
    int MinSpineVoxelsDamagedForDeath = 0;
    /// Else it crawls.
    bool KillIfNoLegs = true;
    bool DisableRidingOthers = false;
    /// How high it sits on its mount.
    float RidingOffsetY = 0;
    /// Of its swing in a garbage robot's grip: degrees a second, each second.
    float DanglingAcceleration = 0;
    /// Of the clips in which it runs, and its share of that on one leg.
    float BaseAnimatorRunSpeed = 2, OneLeggedAnimatorRunSpeedMultiplier = 1;

    FirstPersonMover();
    ~FirstPersonMover() override;
    static void Describe(TypeOf<FirstPersonMover>& type);

    /// None while it is detached.
    Found<FirstPersonMoverState> GetState() const { return State() ? _state : nullptr; }

    // The player's mind.
    void SetToBeMainPlayer();
    void SetToNotBeMainPlayer(bool skipAIDisable);
    void SetCameraHolderEnabled(bool isEnabled);
    void EnableMainPlayerInput(bool addPlayerControllerIfMissing);
    void DisableMainPlayerInput();
    bool IsPlayerInputEnabled() const;
    bool IsPlayerCameraActive() const;
    void PlayCameraAnimation(const std::string& animationName);
    void RestoreCameraAnimation();
    void SetCameraCinematicRotationSpeed(float rotationSpeed);
    void DisableCinematicCameraRotation();
    void SetCinematicCameraRotation(float rotationY);

    // Minds that change bodies.
    /// Its player leaves it for that robot.
    void TransferConsciousnessTo(FirstPersonMover& transferTarget);
    /// His mind has arrived here.
    void OnMindTransferFinished();
    /// From now on it is the body of the story's second human.
    void MindTransferSecondHumanIntoCharacter();
    /// It runs and strikes as fast as the player's own robot, and can dash and kick.
    void MatchSpeedAndUpgradesToPlayerAfterTransfer();
    void WaitThenMatchSpeedAndUpgradesToPlayerTemplate();
    void ReplaceEyeColorWithPlayerColor(bool flashEyes);
    void ReplaceEyeColorWithEnemyColor(bool flashEyes);
    /// It stays, whichever sections of its level are shown.
    void RemoveFromAllSections();

    // Movement.
    /// Not while its level is on its way, or somebody has stopped it.
    bool IsMovementSimulationAllowed() const;
    bool WasOnGroundLastMove() const;
    /// A platform pushes it.
    void SetMovingPlatformCollidedWithThisFrame(MovingPlatform& movingPlatform);
    /// After it was put somewhere roughly.
    void PushUpIfUnderGround();
    void PushDownIfAboveGround();
    void SetVelocity(const Vector3& value) override;
    void AddVelocity(const Vector3& velocityToAdd) override;
    Vector3 GetVelocity() const override;

    // Jumping.
    bool IsJumping() const;
    void SetIsJumpingBools(bool isJumping);
    /// Whatever the keys say.
    virtual void TriggerJump(const Vector3& jumpVelocity);
    /// Lands there; does nothing when that angle does not lead there. An angle of 0 is its own.
    void TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride = 0);
    void SetIsUsingMagBoots(bool value);
    /// Its feet stick to the ground.
    bool IsUsingMagBoots() const;
    bool HasActivatedJumpPadRecently(int jumpPadSceneID) const;
    void SetJumpPadTriggeredData(int serverFrame, int jumpPadSceneID);

    // Jetpack.
    bool IsJetpackEngaged() const;
    /// For whoever moves it by script: its driver's key engages it for as long as its energy lasts.
    void SetJetpackEngaged(bool engaged, const JetpackUpgrade* jetpackUpgrade = nullptr);
    void StopJetpackingAndAimingBow();
    /// A foot that is held out in flight catches fire there.
    void OnProbeTouchedLavaFloor(LavaFloor& lavaFloor);

    // Being knocked down, pushed and stunned.
    bool IsFalling() const;
    /// Falling, or on the floor.
    bool HasFallenDown() const;
    bool IsGettingUpFromKick() const;
    bool IsDownFromKickByOtherCharacter() const;
    bool IsFreeFallingWithNoGroundInSight() const;
    void SetFallingBools(bool value);
    void SetIsStunnedBools(bool value);
    /// It stays on its feet. At most once in two seconds.
    void KnockBackCharacter(const Vector3& velocity, float distance);
    /// A somersault backwards.
    void RollbackAsIfKicked();
    /// Throws it so that it comes to lie there.
    void RepairSendFlyingTowards(const Vector3& targetLocation);
    void MoveXAndZToPosition(const Vector3& newPosition);
    /// It is neither pushed nor down any more.
    void ResetKnockbackVelocity();

    // Turning.
    /// The view of its player turns in every frame, ahead of the commands. Pause it while something else turns it.
    void PauseRotationSmoothing();
    void ResumeRotationSmoothing();
    void InstantlyOrientTowards(const Vector3& targetPosition);
    void InstantlySetTorsoTiltX(float value);
    float GetVerticalCameraTilt() const;
    float GetTorsoRotationY() const;
    float GetTotalTilt() const;
    /// Holds the tilt there, whatever its driver does; 0 means none.
    void SetVerticalAngleTarget(float target);
    void ClearVerticalAngleTarget() { SetVerticalAngleTarget(0); }
    void ForceTorsoTiltXRefresh();
    float GetLookMultiplierVertical() const override;
    float GetLookMultiplierHorizontal() const override;
    /// The pose of one that hangs from a garbage robot's grip.
    void renderDanglingRotation(float danglingRotationX, float danglingRotationZ);
    float GetDanglingRotationX() const;
    float GetDanglingRotationZ() const;

    // Model.
    /// Usually the first frame makes it; a spawner may do so before.
    void CreateCharacterModel(const CharacterModel& characterModelTemplate);
    CharacterModel* GetCharacterModel() const { return _characterModel; }
    bool HasCharacterModel() const { return _characterModel; }
    Vector3 GetCenterOfChestPosition() const;
    Object* GetHeadTransform() const;
    AIController* GetAIController() const { return _aiController; }
    /// After the legs have moved: the upper body sits on them, and the whole robot is as high as they say.
    void FollowLegs();

    // Upgrades.
    bool HasUpgrade(UpgradeType upgradeType) const;
    /// Null also when its definition is of another class.
    template <class T>
    T* GetUpgrade(UpgradeType upgradeType) const
    {
        return dynamic_cast<T*>(upgrade(upgradeType));
    }
    std::vector<UpgradeTypeAndLevel> GetUpgradeTypesAndLevels() const;
    /// In the next frame.
    void SetUpgradesNeedsRefreshing() { _upgradesNeedsRefreshing = true; }
    void RefreshUpgrades();
    void RefreshSizeUpgrades();

    // Abilities and energy.
    bool HasAbility(UpgradeType upgradeType) const;
    bool HasSeveralAbilities() const { return abilities().size() > 1; }
    bool CurrentAbilityIs(UpgradeType upgradeType) const;
    bool IsUsingAbility(UpgradeType upgradeType) const;
    bool IsUsingAnyAbility() const;
    bool IsUsingSpecialAttackAbility() const;
    template <class T>
    T* GetAbility() const
    {
        for (const Ref<Ability>& ability : abilities())
            if (T* found = dynamic_cast<T*>(ability.Get()))
                return found;
        return nullptr;
    }
    void SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter);
    /// A rider spends his mount's.
    EnergySource* GetEnergySource() const override;
    void MaxOutCurrentEnergy();

    // Weapons.
    WeaponType GetEquippedWeaponType() const;
    WeaponType GetLastNotNoneEquippedWeaponType() const;
    /// Of the one in its hand; may be none.
    WeaponModel* GetEquippedWeaponModel() const;
    bool HasWeapon(WeaponType weaponType) const;
    /// Only one that it carries, or none. Before it is initialised, the wish is kept until then.
    void SetEquippedWeaponType(WeaponType weaponType, bool checkForWeaponAttackCooldown);
    /// Asked by the player's input: it keeps the key until the weapon in hand has come to rest.
    bool IsWaitingToSwitchWeapon() const;
    bool HaveBowEquiped() const { return GetEquippedWeaponType() == WeaponType::Bow; }
    bool IsAimingBow() const;
    bool IsArrowNocked() const { return IsAimingBow(); }
    /// A number of -1 is the arrow's own. For what the server tells of its arrows; its driver's key does it otherwise.
    void CreateArrowAndDrawBow(int newArrowID);
    void ReleaseNockedArrow(int serverFrame, const Vector3& startPosition, const Vector3& startFlyDirection,
                            float rotationZ);
    void ProcessFireArrowEvent(const FireArrowEvent& fireArrowEvent);
    /// The arrow goes back, and its energy too.
    void CancelArrowDrawn();
    bool IsAimingGrenade() const;
    /// With which a grenade would leave its hand now.
    Vector3 GetGrenadeLaunchVelocity() const;
    /// Degrees by which the arrow on its string is rolled.
    float GetNockedArrowRotation() const;
    void RefreshWeaponAnimatorProperties();
    void TemporarilyHideWeaponModels();
    void ShowTemporarilyHiddenWeaponModels();
    void HideBodyArmorAndWeapons();

    // Melee attacks. A swing that is under way damages only while its clip says so.
    /// Also while it rests from the last stroke. A frame below zero is the present one.
    bool IsSwingingMeleeWeapon(int serverFrame = -1) const;
    bool IsSwingingMeleeWeaponHorizontally() const;
    bool IsWeaponDamageActive() const;
    /// With a weapon in each hand, some strokes need the arm that it has lost.
    bool CantAttackInDirectionDueToLimbDamage(AttackDirection attackDirection) const;
    /// The path of the state of its upper body, and how often that has been played. Empty without an animator.
    struct AnimatorStateInfo
    {
        std::string FullPath;
        float NormalizedTime = 0;
    };
    AnimatorStateInfo GetCurrentAnimatorStateInfo() const;
    /// For levels that move it themselves.
    void SetMeleeWeaponDamageForcedActiveFromAnimation(bool value);
    float GetAttackSpeed() const;
    /// How many swings it has made.
    int GetAttackCount() const;
    /// An attack has hit it, or one of its own has hit. Of this peer alone.
    void TrackAttackIDLanded(int attackID);
    /// Its weapon has hit another robot, or armour.
    void OnStruckOpponent(Character& /*opponent*/, int attackID) { TrackAttackIDLanded(attackID); }
    /// False when the weapon in its hand has sounded for that attack already.
    bool TryPlayImpactSoundForCurrentWeapon(int attackID, BaseBodyPart& bodyPartHit);

    // Blocks and bounces.
    /// Its side of a blade that meets a guard: the striker is told first. It notes in the event, if there is one, what
    /// clients shall see of it. Player 1 is the one who blocks.
    void OnSwordHitSword(FirstPersonMover& opponent, BlockSwordEvent* blockSwordEvent, bool localIsPlayer1);
    /// On clients.
    void ProcessBlockEvent(const BlockSwordEvent& blockEvent, bool isPlayer1);
    /// May be none.
    const UnbalanceOpponentUpgrade* GetUnbalanceUpgradeForCurrentWeapon() const;
    /// It staggers, and can neither strike nor block.
    bool IsUnbalanced() const;
    void FallFromOpponentSwordSwing(const FirstPersonMover& opponent);
    // Its swing ends there.
    void OnWeaponCollidedWithSwordBlockArea();
    void OnWeaponCollidedWithEnvironment();
    void OnWeaponCollidedWithArmor(const Vector3& impactDirection);
    bool ShouldCurrentWeaponBounceOffEnvironment() const;
    // Arrows and bullets. Attacks are remembered for a fifth of a second.
    void PlayBlockProjectileAnimation();
    void TrackAttackIDDeflected(int attackID);
    bool WasAttackIDJustDeflected(int attackID) const override;
    bool AlreadyRecentlyHitLastByProjectile(int projectileAttackID) const;

    // Kicks.
    bool IsKicking() const;
    /// Its foot, its shield or its weapon has met something.
    void OnKickProbeCollidedWith(Collider& collider, bool sendFlyingRelativeProbePos, bool disableKickingGarbage);

    // Lost limbs.
    /// It cannot use that part any more, nor what the part holds.
    virtual void SetBodyPartDamaged(MechBodyPartType partType);
    bool HasLegDamage() const;
    bool HasLegDamageInBothLegs() const;
    /// An arm, a leg or its shield.
    bool HasLimbDamage() const;
    bool HasDamageOnlyTo(MechBodyPartType bodyPartType) const;
    bool IsAnyVoxelWaitingToBeDestroyed() const;
    /// It flinches with the blow. The suffix names another family of clips: "Armor".
    void PlayImpactReactAnimation(const Vector3& impactDirection, const std::string& animationNameSuffix = {});
    void SetRunAnimationSpeedMultiplier(float value);
    void SetImmuneToDamageForASecond();

    // Riding.
    /// A mount never rides.
    bool CanRideOthers() const;
    bool IsRidingOtherCharacter() const;
    /// May be none.
    FirstPersonMover* GetCharacterRidingUs() const;
    bool HasCharacterRiding() const { return GetCharacterRidingUs(); }
    bool HasMountedMeleeCharacter() const;
    bool IsLastCharacterWeRodeStillAlive() const;
    void StartRiding(RidableCharacter& ridableCharacter);
    void StopRiding();
    /// Its rider falls off it, and it off its mount.
    void DisengageFromRidingPartners();
    void DestroyRidingCharacter();
    /// It lets go of its mount's keys.
    void ResetRidingCharacterInputs();
    /// A garbage robot has it, and carries it about: nothing hurts it until it is let go.
    void SetGrabbedByGarbageBot();
    void UnSetGrabbedByGarbageBot();

    // What others make it do.
    /// By the emote's place in the catalogue; -1 ends the one that plays.
    void SetActiveEmoteIndex(int emoteIndex);
    /// May be none.
    const EmoteDefinition* GetEmotePlaying() const;
    bool IsEmoting() const;
    /// The last thing it does: its view stays level from then on.
    void PlayVictoryAnimation(const std::string& animationName);
    void PlayCloneActivationAnimation();
    /// Until it is let go nothing hurts it, and other peers are not told where it is.
    void PlayGrabbedForUpgradeAnimation();
    void StopGrabbedForUpgradeAnimation();
    void PlayGrabbedForUpgradeCameraAnimation() { PlayCameraAnimation("GrabbedForUpgrade"); }
    void RestoreUpperAnimationToIdle();
    void RestoreLowerAnimationToIdle();
    void CrossfadeUpperAnimationToIdle();
    // A level poses that half of it by hand.
    void SetManualUpperAnimationEnabled(bool isEnabled);
    void SetManualLegsAnimationEnabled(bool isEnabled);
    /// At a spawn point of a match.
    bool IsBeingConstructed() const;
    bool HasConstructionFinished() const;

    // What its model tells it. The first four are virtual for tests of a model by itself.
    virtual void OnPlayUpperAnimationCalled(const std::string& animationName);
    virtual void OnPlayLegsAnimationCalled(const std::string& animationName);
    virtual void OnSwordSwingStarted();
    virtual void OnSwordCutFinished();
    void OnDualWieldingSwingStarted();
    void OnSecondaryWeaponSwingStarted();
    void OnAirCleaveIntroFinished();

    // As every robot.
    bool IsInitialized() const override { return _hasInitializedCharacter; }
    void SetMovementSimulationDisabled(bool value) override { _movementSimulationDisabled = value; }
    bool CanUseGyro() const override { return true; }
    bool IsOnFloorFromKick() const override;
    bool IsGrabbedByGarbageBot() const override;
    void SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                     float verticalForceAddition, Character* characterWhoKickedUs) override;
    void SetStunned(float stunDuration) override;
    void OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                            const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                            Character* damageOrigin, DamageSourceType damageSourceType) override;
    bool IsImmuneToDamage() const override { return IsGrabbedByGarbageBot() || Character::IsImmuneToDamage(); }
    MechBodyPart* GetCentralBodyPartForExplosion() const override;
    Vector3 GetPositionToDeflectArrowsAt() const override { return GetCenterOfChestPosition(); }
    bool ReparentCameraAndAnimateForDeath(Character* killerToLookAt) override;
    void PlayArmorShatteredAnimation(const Vector3& impactDirection) override;
    void OnAttemptedToAddArmorPieces() override;
    Vector3 GetPositionForAIToAimAt(bool isRangedAttack) const override;
    Object* GetNameTagAttachOverride() const override;
    std::vector<Ref<Object>> GetArmorTemplatesUsed() const override;
    Object* GetCameraHolderTemplate() const override;
    void SetCameraAnimatorEnabled(bool value) override;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    void OnCapsuleTouch(const CapsuleTouch& touch) override;
    void Attached() override;
    void ControlGained() override;
    void SimulateController() override;
    void ExecuteCommand(Command& command, bool resetState) override;
    using Character::OnEvent;
    void OnEvent(SendFallingEvent& event) override;
    void OnEvent(CreateKickVFXEvent& event) override;
    void OnEvent(DashEvent& event) override;

protected:
    // FirstPersonMoverDeath.cpp
    void onDeath(Character* killer, DamageSourceType damageSourceType, int attackID) override;
    void serverDestroyOrDetachCharacterAfterDeath() override;

private:
    friend class Faculty;

    bool isReadyToInitializeCharacter() const;
    bool isWaitingForConstruction() const;
    void fillInput(FPMoveCommandInput& input) const;
    void execute(CommandStep& step, FPMoveCommandResult& result);
    void executeAttackCommands(const CommandStep& step);
    void writeNotSimulated(FPMoveCommandResult& result) const;
    void correct(const FPMoveCommand& command);

    // FirstPersonMoverUpgrades.cpp
    void initializeCharacterModelAndUpgrades();
    UpgradeDescription* upgrade(UpgradeType upgradeType) const;
    void onUpgradeCompleted(UpgradeDescription* upgrade);
    void refreshArmor();
    void onPlayFabIDChanged();
    void refreshPlayerGarbagePusher();
    void onPlayerPushesGarbageSettingUpdated();

    // FirstPersonMoverDeath.cpp
    void throwOffRider(const Character* killer);
    void goLimp();
    void leaveWreck(const Character* killer);

    const std::vector<Ref<Ability>>& abilities() const;

    const std::unique_ptr<Faculties> _its;
    FirstPersonMoverState* _state = nullptr;
    Ref<PlayerInputController> _playerInputController;
    Ref<UpgradeCollection> _upgradeCollection;
    Ref<CharacterModel> _characterModel;
    Ref<Object> _garbagePusher;
    bool _hasInitializedCharacter = false;
    bool _hasAddedEventListeners = false;
    bool _upgradesNeedsRefreshing = false;
    bool _movementSimulationDisabled = false;
    bool _simulationWaitingForLevelToSpawn = false;
    bool _hasAppliedArmorOnSpawnOrRefresh = false;
};

} // namespace tarnwick
