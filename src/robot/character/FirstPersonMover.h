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

/// The two-legged robot: players, most enemies and allies. In each tick, the peer that controls it packs its keys into
/// one FPMoveCommand. Executing that command is the whole simulation of the tick. The controller executes it to predict
/// the result, and the server's result corrects the controller. All other peers show the replicated state.
///
/// This class only contains its lifecycle, its model and upgrades, and the order in which a command is executed. Its
/// Faculties do everything else (see humanoid/Faculty.h), and many functions here just forward to them.
class FirstPersonMover : public Character, public HearsCapsule
{
public:
    // Movement.
    /// From its feet to the centre of the ball that searches for the ground.
    Vector3 CenterOfCharacterOffset;
    /// How far below it the ground can be and still carry it.
    float AdditionalGroundedBuffer = 0;
    float GravityMultiplier = 1;
    Vector3 JumpVelocity;
    /// Seconds after running off an edge in which it can still jump.
    float NotGroundedTimeToAllowJump = 0;
    /// The angle of jumps to a target, in degrees, unless the caller sets another one.
    float BigTargetJumpAngle = 0;

    // Turning, in degrees per unit of look input. A positive tilt looks down.
    float CursorRotationSpeedHorizontal = 0, CursorRotationSpeedVertical = 0;
    float MinCameraTilt = 0, MinCameraTiltHammer = 0, MaxCameraTilt = 0;
    /// How far a hammer at rest swings to the side, per degree of turning and per second of walking sideways.
    float HammerIdleRightFractionPerRotation = 0, HammerIdleRightFractionPerMoveRight = 0;

    // Combat.
    /// Speed of its swings, and of the pauses between them.
    float AttackSpeed = 1;
    /// How far a rider's chest turns into a stroke, in degrees.
    float RidingTorsoAttackOffset = 0;
    /// Animates its upper body while it holds a sword, a bow or nothing, instead of the default controller.
    std::shared_ptr<AnimatorController> OverrideDefaultUpperBodyAnimator;
    bool IsMindSpaceCharacter = false;
    /// Pitch of the sound that its weapon makes when it hits a wall.
    float WeaponEnvironmentImpactPitch = 1;
    /// If true, it does not stagger when its armour breaks.
    bool DisableArmorShatterReaction = false;
    /// Duration of a kick or a blow with the shield, in seconds.
    float KickAnimationDuration = 0;
    /// The speed at which it bounces off a robot that it kicks.
    float KickVelocityMagnitude = 0;

    // Being knocked down.
    bool CannotFallOver = false;
    /// Seconds until it can get up.
    float KickedTimeToStayDown = 0, KickedTimeToStayDownMultiplayer = 0;
    /// How fast and how far a hit pushes it.
    float VelocityKnockbackOnImpact = 0, DistanceToKnockback = 0;

    // Body.
    Ref<CharacterModel> CharacterModelTemplate;
    /// How closely it follows the height of the model's floor; 1: exactly.
    float FloorColliderOffserMultiplier = 1;
    bool ScaleKickProbesWithCharacter = false;
    /// If true, damage to the lower part of the head kills it.
    bool KillOnHeadDamage = false;
    int MinHeadVoxelsDamagedForDeath = 0;
    /// If it is 0, damage to the spine never kills the robot.
    int MinSpineVoxelsDamagedForDeath = 0;
    /// If not set, it crawls.
    bool KillIfNoLegs = true;
    bool DisableRidingOthers = false;
    /// How high it sits on its mount.
    float RidingOffsetY = 0;
    /// Angular acceleration of its swing in a garbage robot's grip, in degrees per second squared.
    float DanglingAcceleration = 0;
    /// Speed of its running clips, and the factor for it on one leg.
    float BaseAnimatorRunSpeed = 2, OneLeggedAnimatorRunSpeedMultiplier = 1;

    FirstPersonMover();
    ~FirstPersonMover() override;
    static void Describe(TypeOf<FirstPersonMover>& type);

    /// null while it is detached.
    Found<FirstPersonMoverState> GetState() const { return State() ? _state : nullptr; }

    // The player's mind.
    void SetToBeMainPlayer();
    /// The AI takes over, unless `skipAIDisable` is true.
    void SetToNotBeMainPlayer(bool skipAIDisable);
    void SetCameraHolderEnabled(bool isEnabled);
    void EnableMainPlayerInput(bool addPlayerControllerIfMissing);
    void DisableMainPlayerInput();
    bool IsPlayerInputEnabled() const;
    bool IsPlayerCameraActive() const;
    /// Cuts to the animation, or blends over to it, so that the view does not jump.
    void PlayCameraAnimation(const std::string& animationName, float blendSeconds = 0);
    void RestoreCameraAnimation();
    void SetCameraCinematicRotationSpeed(float rotationSpeed);
    void DisableCinematicCameraRotation();
    void SetCinematicCameraRotation(float rotationY);

    // Mind transfer.
    /// Moves its player's mind into that robot.
    void TransferConsciousnessTo(FirstPersonMover& transferTarget);
    /// Called when the player's mind has arrived in this robot.
    void OnMindTransferFinished();
    /// Makes it the body of the story's second human.
    void MindTransferSecondHumanIntoCharacter();
    /// Makes it run and strike as fast as the player's own robot, and lets it dash and kick.
    void MatchSpeedAndUpgradesToPlayerAfterTransfer();
    void WaitThenMatchSpeedAndUpgradesToPlayerTemplate();
    void ReplaceEyeColorWithPlayerColor(bool flashEyes);
    void ReplaceEyeColorWithEnemyColor(bool flashEyes);
    /// Keeps it visible no matter which sections of its level are shown.
    void RemoveFromAllSections();

    // Movement.
    /// False while its level is loading, and while its movement is disabled.
    bool IsMovementSimulationAllowed() const;
    bool WasOnGroundLastMove() const;
    /// Called when a platform pushes it.
    void SetMovingPlatformCollidedWithThisFrame(MovingPlatform& movingPlatform);
    /// Call these after placing it only approximately.
    void PushUpIfUnderGround();
    void PushDownIfAboveGround();
    void SetVelocity(const Vector3& value) override;
    void AddVelocity(const Vector3& velocityToAdd) override;
    Vector3 GetVelocity() const override;

    // Jumping.
    bool IsJumping() const;
    void SetIsJumpingBools(bool isJumping);
    /// Jumps regardless of the keys.
    virtual void TriggerJump(const Vector3& jumpVelocity);
    /// Jumps so that it lands at that point. Does nothing if the angle cannot reach the point. An angle of 0 means
    /// BigTargetJumpAngle.
    void TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride = 0);
    void SetIsUsingMagBoots(bool value);
    /// True if its feet stick to the ground.
    bool IsUsingMagBoots() const;
    bool HasActivatedJumpPadRecently(int jumpPadSceneID) const;
    void SetJumpPadTriggeredData(int serverFrame, int jumpPadSceneID);

    // Jetpack.
    bool IsJetpackEngaged() const;
    /// For scripts that move it. Normally its driver's key engages the jetpack for as long as there is energy.
    void SetJetpackEngaged(bool engaged, const JetpackUpgrade* jetpackUpgrade = nullptr);
    void StopJetpackingAndAimingBow();
    /// Called when a foot that is stretched out in flight touches lava. The foot catches fire.
    void OnProbeTouchedLavaFloor(LavaFloor& lavaFloor);

    // Being knocked down, pushed and stunned.
    bool IsFalling() const;
    /// True while it is falling or lying on the floor.
    bool HasFallenDown() const;
    bool IsGettingUpFromKick() const;
    bool IsDownFromKickByOtherCharacter() const;
    bool IsFreeFallingWithNoGroundInSight() const;
    void SetFallingBools(bool value);
    void SetIsStunnedBools(bool value);
    /// Pushes it without knocking it over, at most once every two seconds.
    void KnockBackCharacter(const Vector3& velocity, float distance);
    /// Makes it somersault backwards.
    void RollbackAsIfKicked();
    /// Throws it so that it lands lying at that location.
    void RepairSendFlyingTowards(const Vector3& targetLocation);
    void MoveXAndZToPosition(const Vector3& newPosition);
    /// Ends any push, and any time it has to stay down.
    void ResetKnockbackVelocity();

    // Turning.
    /// The player's view turns in every frame, ahead of the commands. Pause this while something else turns the robot.
    void PauseRotationSmoothing();
    void ResumeRotationSmoothing();
    void InstantlyOrientTowards(const Vector3& targetPosition);
    void InstantlySetTorsoTiltX(float value);
    float GetVerticalCameraTilt() const;
    float GetTorsoRotationY() const;
    float GetTotalTilt() const;
    /// Holds the tilt at this angle, regardless of its driver. 0 ends this.
    void SetVerticalAngleTarget(float target);
    void ClearVerticalAngleTarget() { SetVerticalAngleTarget(0); }
    void ForceTorsoTiltXRefresh();
    float GetLookMultiplierVertical() const override;
    float GetLookMultiplierHorizontal() const override;
    /// Shows its pose while it hangs from a garbage robot's grip.
    void renderDanglingRotation(float danglingRotationX, float danglingRotationZ);
    float GetDanglingRotationX() const;
    float GetDanglingRotationZ() const;

    // Model.
    /// Usually called in its first frame, but a spawner can call it earlier.
    void CreateCharacterModel(const CharacterModel& characterModelTemplate);
    CharacterModel* GetCharacterModel() const { return _characterModel; }
    bool HasCharacterModel() const { return _characterModel; }
    Vector3 GetCenterOfChestPosition() const;
    Object* GetHeadTransform() const;
    AIController* GetAIController() const { return _aiController; }
    /// Call this after the legs have been animated. It places the upper body on them, and adjusts the height of the
    /// whole robot.
    void FollowLegs();

    // Upgrades.
    bool HasUpgrade(UpgradeType upgradeType) const;
    /// Also null if the upgrade's definition is of another class.
    template <class T>
    T* GetUpgrade(UpgradeType upgradeType) const
    {
        return dynamic_cast<T*>(upgrade(upgradeType));
    }
    std::vector<UpgradeTypeAndLevel> GetUpgradeTypesAndLevels() const;
    /// Refreshes its upgrades in the next frame.
    void SetUpgradesNeedsRefreshing() { _upgradesNeedsRefreshing = true; }
    void RefreshUpgrades();
    void RefreshSizeUpgrades();

    // Abilities and energy.
    bool HasAbility(UpgradeType upgradeType) const;
    bool HasSeveralAbilities() const { return abilities().size() > 1; }
    /// Null if the robot has no ability.
    const Ability* GetCurrentAbility() const;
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
    /// A rider uses its mount's energy.
    EnergySource* GetEnergySource() const override;
    void MaxOutCurrentEnergy();

    // Weapons.
    WeaponType GetEquippedWeaponType() const;
    WeaponType GetLastNotNoneEquippedWeaponType() const;
    /// The model of the weapon in its hand. Can be null.
    WeaponModel* GetEquippedWeaponModel() const;
    bool HasWeapon(WeaponType weaponType) const;
    /// Only accepts a weapon that it has, or `None`. If the robot is not initialised yet, it equips the weapon then.
    void SetEquippedWeaponType(WeaponType weaponType, bool checkForWeaponAttackCooldown);
    /// For the player's input, which holds the key back until the current weapon has come to rest.
    bool IsWaitingToSwitchWeapon() const;
    bool HaveBowEquiped() const { return GetEquippedWeaponType() == WeaponType::Bow; }
    bool IsAimingBow() const;
    bool IsArrowNocked() const { return IsAimingBow(); }
    /// For the server's messages about its arrows; otherwise its driver's key does this. With an id of -1 the arrow
    /// keeps its own.
    void CreateArrowAndDrawBow(int newArrowID);
    void ReleaseNockedArrow(int serverFrame, const Vector3& startPosition, const Vector3& startFlyDirection,
                            float rotationZ);
    void ProcessFireArrowEvent(const FireArrowEvent& fireArrowEvent);
    /// Puts the arrow away and refunds its energy.
    void CancelArrowDrawn();
    bool IsAimingGrenade() const;
    /// The place and the velocity at which a grenade would leave its hand now.
    Vector3 GetGrenadeLaunchPosition() const;
    Vector3 GetGrenadeLaunchVelocity() const;
    /// The roll of the arrow on its string, in degrees.
    float GetNockedArrowRotation() const;
    void RefreshWeaponAnimatorProperties();
    void TemporarilyHideWeaponModels();
    void ShowTemporarilyHiddenWeaponModels();
    void HideBodyArmorAndWeapons();

    // Melee attacks. During a swing, the weapon only does damage while the clip says so.
    /// Also true during the pause after a stroke. A negative frame means the current one.
    bool IsSwingingMeleeWeapon(int serverFrame = -1) const;
    bool IsSwingingMeleeWeaponHorizontally() const;
    bool IsWeaponDamageActive() const;
    /// If it has a weapon in each hand, some strokes need the arm that it has lost.
    bool CantAttackInDirectionDueToLimbDamage(AttackDirection attackDirection) const;
    /// The path of its upper body's animator state, and how many times the state has played. Empty without an animator.
    struct AnimatorStateInfo
    {
        std::string FullPath;
        float NormalizedTime = 0;
    };
    AnimatorStateInfo GetCurrentAnimatorStateInfo() const;
    /// For levels that animate it themselves.
    void SetMeleeWeaponDamageForcedActiveFromAnimation(bool value);
    float GetAttackSpeed() const;
    /// The number of swings it has made.
    int GetAttackCount() const;
    /// Called when an attack has hit it, or one of its own has hit. Only recorded on this peer.
    void TrackAttackIDLanded(int attackID);
    /// Called when its weapon has hit another robot, or armour.
    void OnStruckOpponent(Character& /*opponent*/, int attackID) { TrackAttackIDLanded(attackID); }
    /// Returns false if the weapon in its hand has already played a sound for that attack.
    bool TryPlayImpactSoundForCurrentWeapon(int attackID, BaseBodyPart& bodyPartHit);

    // Blocks and bounces.
    /// Called on both robots when a blade hits a guard: first on the striker, then on the one that blocks (player 1).
    /// Each writes into the event, if there is one, what clients should show for it.
    void OnSwordHitSword(FirstPersonMover& opponent, BlockSwordEvent* blockSwordEvent, bool localIsPlayer1);
    /// Only on clients.
    void ProcessBlockEvent(const BlockSwordEvent& blockEvent, bool isPlayer1);
    /// Can be null.
    const UnbalanceOpponentUpgrade* GetUnbalanceUpgradeForCurrentWeapon() const;
    /// True while it staggers, and can neither strike nor block.
    bool IsUnbalanced() const;
    void FallFromOpponentSwordSwing(const FirstPersonMover& opponent);
    // These end its swing.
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
    /// Called when its kicking foot, shield or weapon has touched something.
    void OnKickProbeCollidedWith(Collider& collider, bool sendFlyingRelativeProbePos, bool disableKickingGarbage);

    // Lost limbs.
    /// From then on, the robot can use neither that part nor anything that the part holds.
    virtual void SetBodyPartDamaged(MechBodyPartType partType);
    bool HasLegDamage() const;
    bool HasLegDamageInBothLegs() const;
    /// True if an arm, a leg or its shield is damaged.
    bool HasLimbDamage() const;
    bool HasDamageOnlyTo(MechBodyPartType bodyPartType) const;
    bool IsAnyVoxelWaitingToBeDestroyed() const;
    /// It flinches in the direction of the blow. The suffix selects another set of clips: "Armor".
    void PlayImpactReactAnimation(const Vector3& impactDirection, const std::string& animationNameSuffix = {});
    void SetRunAnimationSpeedMultiplier(float value);
    void SetImmuneToDamageForASecond();

    // Riding.
    /// Mounts can never ride.
    bool CanRideOthers() const;
    bool IsRidingOtherCharacter() const;
    /// Can be null.
    FirstPersonMover* GetCharacterRidingUs() const;
    bool HasCharacterRiding() const { return GetCharacterRidingUs(); }
    bool HasMountedMeleeCharacter() const;
    bool IsLastCharacterWeRodeStillAlive() const;
    void StartRiding(RidableCharacter& ridableCharacter);
    void StopRiding();
    /// Throws off its rider, and makes it fall off its own mount.
    void DisengageFromRidingPartners();
    void DestroyRidingCharacter();
    /// Releases the keys of its mount.
    void ResetRidingCharacterInputs();
    /// Called when a garbage robot has grabbed it and carries it around. Nothing can damage it until it is released.
    void SetGrabbedByGarbageBot();
    void UnSetGrabbedByGarbageBot();

    // Scripted actions.
    /// Takes the emote's index in the catalogue; -1 ends the current emote.
    void SetActiveEmoteIndex(int emoteIndex);
    /// Can be null.
    const EmoteDefinition* GetEmotePlaying() const;
    bool IsEmoting() const;
    /// Must be the last thing it does, since its view stays level afterwards.
    void PlayVictoryAnimation(const std::string& animationName);
    void PlayCloneActivationAnimation();
    /// Until it is released, nothing can damage it, and its position is not sent to other peers.
    void PlayGrabbedForUpgradeAnimation();
    void StopGrabbedForUpgradeAnimation();
    void PlayGrabbedForUpgradeCameraAnimation() { PlayCameraAnimation("GrabbedForUpgrade"); }
    void RestoreUpperAnimationToIdle();
    void RestoreLowerAnimationToIdle();
    void CrossfadeUpperAnimationToIdle();
    // For levels that pose this half of its body manually.
    void SetManualUpperAnimationEnabled(bool isEnabled);
    void SetManualLegsAnimationEnabled(bool isEnabled);
    /// True while it is being built at a spawn point of a match.
    bool IsBeingConstructed() const;
    bool HasConstructionFinished() const;

    // Called by its model. The first four are virtual for tests that use a model without a robot.
    virtual void OnPlayUpperAnimationCalled(const std::string& animationName);
    virtual void OnPlayLegsAnimationCalled(const std::string& animationName);
    virtual void OnSwordSwingStarted();
    virtual void OnSwordCutFinished();
    void OnDualWieldingSwingStarted();
    void OnSecondaryWeaponSwingStarted();
    void OnAirCleaveIntroFinished();

    // Overrides of Character.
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
    bool IsImmuneToDamage() const override
    {
        return IsGrabbedByGarbageBot() || Time().Now < _immuneUntil || Character::IsImmuneToDamage();
    }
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
    /// After a mind transfer. The player has to find their way around first.
    double _immuneUntil = 0;
    bool _hasInitializedCharacter = false;
    bool _hasAddedEventListeners = false;
    bool _upgradesNeedsRefreshing = false;
    bool _movementSimulationDisabled = false;
    bool _simulationWaitingForLevelToSpawn = false;
    bool _hasAppliedArmorOnSpawnOrRefresh = false;
};

} // namespace tarnwick
