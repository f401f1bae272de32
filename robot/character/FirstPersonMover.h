#pragma once
#include "combat/WeaponType.h"
#include "engine/physics/CharacterCapsule.h"
#include "net/schema/FPMoveCommand.h"
#include "net/schema/UpgradeType.h"
#include "net/schema/UpgradeTypeAndLevel.h"
#include "robot/character/AttackDirection.h"
#include "robot/character/Character.h"
#include "robot/character/FacingDirection.h"

namespace tarnwick
{

class Ability;
class CharacterModel;
class FireSpreadDefinition;
class HeldWeapon;
class MovingGround;
class PlayerInputController;
class SwordBlockArea;
class UpgradeCollection;
class UpgradeDescription;

/// The robot with two legs: players, most enemies and allies. In each tick the peer that controls it packs its keys
/// into one FPMoveCommand; that command is the whole simulation of the tick, the same on the controller, who predicts,
/// and on the server, whose result corrects him. Everybody else shows what the replicated state says.
///
/// In a command, what must happen once (animations, sounds, events) belongs to its first execution, and what others
/// shall see is written by the owner.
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
    /// How far a hammer at rest swings to the side for a degree of turning.
    float HammerIdleRightFractionPerRotation = 0;

    /// Of its swings, and of its rest between them.
    float AttackSpeed = 1;
    /// Degrees by which a rider's chest turns into a stroke.
    float RidingTorsoAttackOffset = 0;

    // Body.
    Ref<CharacterModel> CharacterModelTemplate;
    /// How much of the height of the model's floor it follows.
    float FloorColliderOffserMultiplier = 1;
    bool ScaleKickProbesWithCharacter = false;
    /// Damage low in the head kills it.
    bool KillOnHeadDamage = false;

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

    // Movement.
    bool WasOnGroundLastMove() const { return _wasOnGroundLastMove; }
    /// A platform pushes it.
    void SetMovingPlatformCollidedWithThisFrame(MovingGround& movingPlatform);
    /// After it was put somewhere roughly.
    void PushUpIfUnderGround();
    void PushDownIfAboveGround();
    void SetVelocity(const Vector3& value) override;
    void AddVelocity(const Vector3& velocityToAdd) override;
    Vector3 GetVelocity() const override { return _velocity; }

    // Jumping.
    bool IsJumping() const { return _isJumping; }
    void SetIsJumpingBools(bool isJumping);
    /// Whatever the keys say.
    virtual void TriggerJump(const Vector3& jumpVelocity);
    /// Lands there; does nothing when that angle does not lead there. An angle of 0 is its own.
    void TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride = 0);
    void SetIsUsingMagBoots(bool value) { _isUsingMagBoots = value; }
    bool IsUsingMagBoots() const override { return _isUsingMagBoots; }
    bool HasActivatedJumpPadRecently(int jumpPadSceneID) const;
    void SetJumpPadTriggeredData(int serverFrame, int jumpPadSceneID);

    // Turning.
    /// The view of its player turns in every frame, ahead of the commands. Pause it while something else turns it.
    void PauseRotationSmoothing();
    void ResumeRotationSmoothing() { _rotationSmoothingDisabled = false; }
    void InstantlyOrientTowards(const Vector3& targetPosition);
    void InstantlySetTorsoTiltX(float value);
    float GetVerticalCameraTilt() const;
    float GetTorsoRotationY() const;
    float GetTotalTilt() const;
    /// Holds the tilt there, whatever its driver does; 0 means none.
    void SetVerticalAngleTarget(float target) { _cameraVerticalAngleTarget = target; }
    void ClearVerticalAngleTarget() { _cameraVerticalAngleTarget = 0; }
    void ForceTorsoTiltXRefresh();
    float GetLookMultiplierVertical() const override;
    float GetLookMultiplierHorizontal() const override;
    /// The pose of one that hangs from a garbage robot's grip.
    void renderDanglingRotation(float danglingRotationX, float danglingRotationZ);
    float GetDanglingRotationX() const { return _danglingRotationX; }
    float GetDanglingRotationZ() const { return _danglingRotationZ; }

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
    bool CurrentAbilityIs(UpgradeType upgradeType) const;
    bool IsUsingAbility(UpgradeType upgradeType) const;
    bool IsUsingAnyAbility() const;
    bool IsUsingSpecialAttackAbility() const;
    template <class T>
    T* GetAbility() const
    {
        for (const Ref<Ability>& ability : _abilities)
            if (T* found = dynamic_cast<T*>(ability.Get()))
                return found;
        return nullptr;
    }
    void SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter);
    /// A rider spends his mount's.
    EnergySource* GetEnergySource() const override;
    void MaxOutCurrentEnergy();

    // Weapons.
    WeaponType GetEquippedWeaponType() const { return _currentWeapon; }
    bool HasWeapon(WeaponType weaponType) const;
    /// Only one that it carries, or none. Before it is initialised, the wish is kept until then.
    void SetEquippedWeaponType(WeaponType weaponType, bool checkForWeaponAttackCooldown);
    void RefreshWeaponAnimatorProperties();
    void HideBodyArmorAndWeapons();

    // Melee attacks. A swing that is under way damages only while its clip says so.
    /// Also while it rests from the last stroke. A frame below zero is the present one.
    bool IsSwingingMeleeWeapon(int serverFrame = -1) const;
    bool IsSwingingMeleeWeaponHorizontally() const;
    bool IsWeaponDamageActive() const;
    float GetAttackSpeed() const;
    /// How many swings it has made.
    int GetAttackCount() const { return _numAttacksRendered; }
    /// Of this peer alone.
    void TrackAttackIDLanded(int attackID) override;
    void OnStruckOpponent(Robot& opponent, int attackID) override;
    bool TryPlayImpactSoundForCurrentWeapon(int attackID, BaseBodyPart& bodyPartHit) override;
    void OnSwordSwingStarted() override;
    void OnDualWieldingSwingStarted() override;
    void OnSecondaryWeaponSwingStarted() override;
    void OnSwordCutFinished() override { turnMeleeWeaponDamageOff(); }
    void OnAirCleaveIntroFinished() override;

    // As every robot.
    bool IsFirstPersonMover() const override { return true; }
    bool IsInitialized() const override { return _hasInitializedCharacter; }
    void SetMovementSimulationDisabled(bool value) override { _movementSimulationDisabled = value; }
    bool CanUseGyro() const override { return true; }
    bool IsOnFloorFromKick() const override { return _isOnFloorFromKick; }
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
    void OnDestroyed() override;
    void OnCapsuleTouch(const CapsuleTouch& touch) override;
    void Attached() override;
    void ControlGained() override;
    void SimulateController() override;
    void ExecuteCommand(Command& command, bool resetState) override;

    // Of what robots cannot do yet.
    bool IsRidingOtherCharacter() const { return _characterWeAreRiding; }
    bool IsFalling() const { return _isFalling; }
    bool IsJetpackEngaged() const { return _isJetpackEngaged; }
    bool IsAimingBow() const { return false; }
    /// Asked by the player's input: it keeps the key until the weapon in hand has come to rest.
    bool IsWaitingToSwitchWeapon() const { return false; }
    bool HaveBowEquiped() const { return _currentWeapon == WeaponType::Bow; }

private:
    /// A command as it is being executed.
    struct Step
    {
        const FPMoveCommand& Command;
        const FPMoveCommandInput& Input;
        int ServerFrame;
        bool IsFirstExecution;
        bool IsOwner;
        bool IsImmobile = false;
    };
    /// What turns, as the last command left it.
    struct RotationSmoothingState
    {
        Vector3 CharacterModelLocalEulerAngles, CameraHolderLocalEulerAngles, TorsoTransformLocalEulerAngles,
            LocalEulerAngles;
        double StateCaptureTime = 0;
    };
    /// How its driver looks about for a time.
    struct Turning
    {
        float Horizontal, Vertical;
        bool Resets, SteersEmotes;
        float Seconds;
        bool IsFirstExecution, IsOwner;
        bool IsAirCleaving;
    };
    /// What a command leaves for the next and no result carries. A correction goes back to it.
    struct Aftermath
    {
        int ServerFrame = 0;
        int LastServerFrameTouchedGround = 0;
        float LegsYaw = 0;
        bool WasOnGround = false, IsWedged = false, CollidedWithWall = false, CollidedAtKneeHeight = false;
        bool Moved = false;
        /// While it turned.
        bool WasAirCleaving = false;
    };
    struct Ground;

    // FirstPersonMover.cpp: life and commands.
    bool isReadyToInitializeCharacter() const;
    bool isMovementSimulationAllowed() const;
    bool isImmobilized() const;
    bool isWaitingForConstruction() const;
    void fillInput(FPMoveCommandInput& input) const;
    void execute(Step& step, FPMoveCommandResult& result);
    void writeNotSimulated(FPMoveCommandResult& result) const;
    Vector3 readMoveDirection(const FPMoveCommandInput& input, bool& moved);
    void simulateEnergy();
    void listenToState();
    void showReplicatedState();
    void onIsMovingChanged();
    void onIsMovingBackChanged();
    void setIsMovingBools(bool isMoving);

    // FirstPersonMoverPrediction.cpp: commands that are executed late, or again.
    void correct(const FPMoveCommand& command);
    Aftermath& aftermathOf(int serverFrame);
    void rememberAftermath(int serverFrame);
    void applyMovementInItsOwnFrame(const Vector3& moveDirection, const Step& step);
    void goAheadWithPlatform(int serverFrame);
    void goBackToSimulatedPosition();

    // FirstPersonMoverMovement.cpp
    void applyMovement(const Vector3& moveDirection, const Step& step);
    void probeGround(Ground& ground);
    float groundedThreshold() const;
    void move(const Ground& ground, const Step& step);
    void keepApart(const Step& step);
    void rideOnPlatform(Ground& ground, const Step& step);
    bool isJumpPadReady(int jumpPadSceneID, const Step& step) const;
    void useJumpPadOrConveyor(Ground& ground, const Step& step);
    void stayOnGround(const Ground& ground, const Step& step);
    bool tryEnableJump(const Step& step, const Vector3& platformVelocity);
    void onIsJumpingChanged();
    Routine waitThenPushDown();

    // FirstPersonMoverTurning.cpp
    float executeRotationCommands(const Step& step, bool moved, const Vector3& moveDirection);
    float rotateForMovement(Turning look);
    void levelCamera();
    float getNextTorsoTiltXTarget(float verticalLook, bool isFirstExecution);
    float getLegsTarget(bool& resets) const;
    void updateMeleeRotationLock(float targetTilt, bool isFirstExecution);
    void turnLegs(float seconds);
    float getTurn(const Turning& look) const;
    void noteTurnOfSwing(float turn, float seconds);
    void setVerticalTiltOfCameraAndTorso(float targetTorsoTiltX);
    void turnModelToLockedYaw();
    void turnObservedTorso();
    bool shouldSmoothMouseRotation() const;
    void recordLastPostCommandRotationState();
    void resetToLastPostCommandRotationState();
    void updateRotationSmoothingFromCursor();
    bool shouldUseBowRotation() const;
    bool isObserver() const { return !IsDetached() && !IsOwner() && !_hasLocalControl; }
    void onRotationYChanged();
    void onTorsoTiltXChanged();
    void onCharacterModelRotationYChanged();
    void onHasRestrictedYRotationForMeleeAttackChanged();
    void onLockedTorsoAngleYForMeleeAttackChanged();
    void onDanglingChanged();

    // FirstPersonMoverUpgrades.cpp
    void initializeCharacterModelAndUpgrades();
    UpgradeDescription* upgrade(UpgradeType upgradeType) const;
    void onUpgradeCompleted(UpgradeDescription* upgrade);
    const MechBodyPart* headPart() const;
    void refreshWeapons();
    HeldWeapon* findSword() const;
    HeldWeapon* weaponInUse(WeaponType weaponType) const;
    const FireSpreadDefinition* fireOf(UpgradeType upgradeType) const;
    void configureWeaponForFireOrEMPDamage(HeldWeapon& weapon, UpgradeType fireUpgradeType, UpgradeType empUpgradeType);
    void refreshVisibilityOfAdditionalWeaponModels();
    void equipInitialWeapon();
    void refreshArmor();
    void refreshAbilities();
    void useAbilities(const Step& step);
    void selectNextAbility();
    Routine followAbilityAtEndOfFrame();
    void stopUsingCurrentAbility();
    void onCurrentAbilityIndexChanged();
    void onUsingCurrentAbilityChanged();
    void onPlayFabIDChanged();
    void refreshBeingSummonedByLink();
    void refreshPlayerGarbagePusher();
    void onPlayerPushesGarbageSettingUpdated();

    // FirstPersonMoverMelee.cpp
    void executeAttackCommands(const Step& step);
    void executeMeleeAttacks(const Step& step);
    AttackDirection chooseAttackDirection();
    void tryRenderAttack(int attackServerFrame, AttackDirection attackDirection);
    static float getAttackSkipDuration(int attackServerFrame);
    float getWeaponDisabledTimeAfterCut() const;
    bool isWaitingForMeleeStrikeToFinish(int serverFrame) const;
    bool startDamage(HeldWeapon* weapon);
    void playSwordSwingSound(HeldWeapon& weapon);
    void turnMeleeWeaponDamageOff();
    void disableWeaponDamageAndKickProbes();
    void stopAirCleavingIfActive();
    void restoreUpperBodyAfterAttack();
    bool isUpperBodyIn(std::string_view state) const;
    void refreshAnimatorAttackSpeed();
    void onLatestAttackServerFrameChanged();
    void onIsAirCleavingChanged();

    FirstPersonMoverState* _state = nullptr;
    Ref<CharacterCapsule> _characterController;
    Ref<PlayerInputController> _playerInputController;
    Ref<UpgradeCollection> _upgradeCollection;
    Ref<CharacterModel> _characterModel;

    bool _hasInitializedCharacter = false;
    bool _hasAddedEventListeners = false;
    bool _upgradesNeedsRefreshing = false;
    bool _movementSimulationDisabled = false;
    bool _simulationWaitingForLevelToSpawn = false;
    bool _hasAppliedArmorOnSpawnOrRefresh = false;

    float _moveSpeedMultiplier = 1;
    float _rayCastCollisionRadius = 0;
    bool _isMovingForward = false, _isMovingBack = false, _isMovingRight = false, _isMovingLeft = false;
    bool _movedLastFrame = false;
    /// The model slides there sideways.
    float _characterModelTargetX = 0;
    float _startFloorColliderY = 0;
    /// How much higher than its feet say its body still is.
    float _heightLag = 0;

    Vector3 _velocity;
    Vector3 _distanceToMove;
    bool _wasOnGroundLastMove = false;
    int _lastServerFrameTouchedGround = 0;
    /// -1: nothing is below.
    float _distanceAboveGroundY = -1;
    bool _collidedWithWallLastMove = false, _collidedAtKneeHeightLastMove = false;
    /// It rests between sides that are each too steep to stand on.
    bool _isWedged = false;
    /// Below it in the last move.
    Ref<MovingGround> _movingPlatform;
    Ref<MovingGround> _movingPlatformCollidedThisFrame;
    double _timeToUnsetMovingPlatform = 0;
    Ref<Character> _nearestCharacter;
    double _pushBackCheckTimer = 0;
    bool _isJumping = false;
    bool _isUsingMagBoots = false;
    int _lastJumpPadIDTriggered = 0, _lastJumpPadServerFrame = 0;

    /// Of as many commands as may be unconfirmed, by their frames.
    std::array<Aftermath, 128> _aftermaths;
    /// On the server: how far a platform has carried it since the frame of its player's last command, from where, and
    /// to where.
    Vector3 _platformLead, _simulatedPosition, _ledPosition;

    bool _rotationSmoothingDisabled = false;
    std::optional<RotationSmoothingState> _rotationSmoothingState;
    float _cameraVerticalAngleTarget = 0;
    float _ridingTorsoRotationOffset = 0;
    /// The last that was applied.
    float _torsoTiltX = 0;
    int _lastServerFrameRotated = 0;
    bool _lastServerFrameMoved = false;
    Vector3 _lastServerFrameMoveDirection;
    float _danglingRotationX = 0, _danglingRotationZ = 0;
    // While a melee weapon spins too long, body and torso hold their direction.
    bool _hasRestrictedRotationForMeleeAttack = false;
    float _lockedCharacterAngleForMeleeAttack = 0;
    float _lockedTorsoAngleYForMeleeAttack = 0, _lockedTorsoAngleXForMeleeAttack = 0;
    float _rotationYPerformedWhileSwingingMeleeWeapon = 0, _rotationXPerformedWhileSwingingMeleeWeapon = 0;
    bool _rotationYWasPositiveWhileSwingingMeleeWeapon = false, _rotationXWasPositiveWhileSwingingMeleeWeapon = false;
    bool _hasChagnedRotationDirectionWhileSwingingMeleeWeapon = false;
    double _timeRecoveredFromRotationLock = 0;

    /// In the order of their upgrades.
    std::vector<Ref<Ability>> _abilities;
    Ref<Ability> _currentAbility;
    Ref<Object> _garbagePusher;
    /// In the order in which it got them.
    std::vector<WeaponType> _equippedWeapons;
    WeaponType _currentWeapon = WeaponType::None, _currentWeaponToInitialize = WeaponType::None;
    Ref<HeldWeapon> _currentWeaponModel;
    /// Shown with it: a second weapon, or a shield.
    Ref<HeldWeapon> _secondaryWeaponModel;
    int _latestAttackServerFrameRendered = 0;
    int _numAttacksRendered = 0;
    bool _isAirCleaving = false;
    /// With the time at which each hit.
    std::map<int, double> _lastAttackIDsLanded;
    double _lastLandedAttackTime = 0;
    Ref<SwordBlockArea> _swordBlockArea;
    float _originalSwordBlockAreaScale = 1;
    /// Voxels of the head that it cannot live without.
    std::vector<int> _headArrayPositionsForLethalDamage;

    // What robots cannot do yet. Each step is called in its place in the command, the frame or the state's callbacks.
    // Mind transfer, riding, garbage robots.
    void tryTransferConsciousness(const Step&) {}
    void tryUseThingsOrDismountCurrentMount(const Step&) {}
    void executeGrabbedByGarbageBotCommands(const Step&) {}
    void startRidingReplicatedMount() {}
    void onCharacterWeAreRidingIDChanged() {}
    // Changing weapons, and the hammer at rest.
    void tryChangeEquippedWeapon(const Step&) {}
    void refreshCameraWeaponBools() {}
    void updateHammerIdleRight(const Step&) {}
    void increaseIdleHammerRight(float /*value*/, bool /*isOwner*/) {}
    void onEquippedWeaponTypeChanged() {}
    void onHammerIdleRightChanged() {}
    // Jetpack and dash.
    void tryEnableJetpackOrDash(const Step&) {}
    void flyWithJetpack(const Step&) {}
    void disengageJetpack() {}
    void onJetpackEngagedChanged() {}
    // Falls and stuns.
    void tryGetUpFromFall(const Step&) {}
    bool tryCascadeKnockBackOtherCharacter(Character&, const Step&) { return false; }
    void stopFallingFromGroundCollision(bool /*isOwner*/) {}
    void endStun() {}
    void checkFreeFall() {}
    void onIsFallingChanged() {}
    void onIsStunnedChanged() {}
    void onGetUpCountChanged() {}
    void onIsOnFloorFromKickChanged() {}
    // Kicks.
    void tryKick(const Step&) {}
    void endKick() {}
    void onLatestKickServerFrameChanged() {}
    void onAttackDirectionChanged() {}
    // Bow and grenade.
    void tryExecuteBowCommands(const Step&) {}
    void tryExecuteGrenadeCommands(const Step&) {}
    void drainSlowMoAimEnergy() {}
    void onNockedArrowRotationChanged() {}
    // Emotes, and being built.
    void tryShowEmoteMenu(const Step&) {}
    void interruptEmoteOnMove(bool /*moved*/) {}
    void endUpperBodyEmoteAtRest() {}
    void playCloneActivationAnimation() {}
    void onActiveEmoteIndexChanged() {}
    void onWaitingForConstructionChanged() {}
    // What those will set; the steps that exist heed it.
    Ref<FirstPersonMover> _characterWeAreRiding;
    bool _isOnFloorFromKick = false, _isGettingUpFromKick = false, _isFalling = false;
    bool _isJetpackEngaged = false, _isKicking = false;
    bool _isPlayingVictoryAnimation = false, _isGrabbedForUpgrade = false;
    bool _isFreeFallingWithNoGroundInSight = false;
    FacingDirection _kickDirection = FacingDirection::Forward;
    Vector3 _temporaryKnockBackVelocity;
    float _distanceLeftToKnockBack = 0;
    float _timeToEngageTemporaryVelocity = -1;
};

} // namespace tarnwick
