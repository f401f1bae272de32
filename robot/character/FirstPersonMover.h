#pragma once
#include "combat/WeaponType.h"
#include "engine/physics/CharacterCapsule.h"
#include "net/schema/FPMoveCommand.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/UpgradeType.h"
#include "net/schema/UpgradeTypeAndLevel.h"
#include "robot/character/Character.h"

namespace tarnwick
{

class Ability;
class BaseBodyPart;
class CharacterModel;
class MovingPlatform;
class PlayerInputController;
class UpgradeCollection;
class UpgradeDescription;
struct CommandStep;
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

    // Movement.
    /// Not while its level is on its way, or somebody has stopped it.
    bool IsMovementSimulationAllowed() const;
    bool IsRidingOtherCharacter() const;
    bool IsFalling() const;
    bool IsJetpackEngaged() const;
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
    bool HasWeapon(WeaponType weaponType) const;
    /// Only one that it carries, or none. Before it is initialised, the wish is kept until then.
    void SetEquippedWeaponType(WeaponType weaponType, bool checkForWeaponAttackCooldown);
    /// Asked by the player's input: it keeps the key until the weapon in hand has come to rest.
    bool IsWaitingToSwitchWeapon() const;
    bool HaveBowEquiped() const { return GetEquippedWeaponType() == WeaponType::Bow; }
    bool IsAimingBow() const;
    void RefreshWeaponAnimatorProperties();
    void HideBodyArmorAndWeapons();

    // Melee attacks. A swing that is under way damages only while its clip says so.
    /// Also while it rests from the last stroke. A frame below zero is the present one.
    bool IsSwingingMeleeWeapon(int serverFrame = -1) const;
    bool IsSwingingMeleeWeaponHorizontally() const;
    bool IsWeaponDamageActive() const;
    float GetAttackSpeed() const;
    /// How many swings it has made.
    int GetAttackCount() const;
    /// An attack has hit it, or one of its own has hit. Of this peer alone.
    void TrackAttackIDLanded(int attackID);
    /// Its weapon has hit another robot, or armour.
    void OnStruckOpponent(Character& /*opponent*/, int attackID) { TrackAttackIDLanded(attackID); }
    void OnWeaponCollidedWithArmor(const Vector3& impactDirection);
    bool WasAttackIDJustDeflected(int attackID) const override;
    /// False when the weapon in its hand has sounded for that attack already.
    bool TryPlayImpactSoundForCurrentWeapon(int attackID, BaseBodyPart& bodyPartHit);
    /// It cannot use that part any more, nor what the part holds.
    virtual void SetBodyPartDamaged(MechBodyPartType partType);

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
