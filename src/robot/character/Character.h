#pragma once
#include "ai/EnemyType.h"
#include "combat/effects/DamageSourceType.h"
#include "core/settings/DifficultyTier.h"
#include "engine/world/App.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/RobotStates.h"
#include "robot/character/VirtualKeys.h"
#include <map>
#include <optional>
#include <set>
#include <span>

namespace tarnwick
{

class AIController;
class AllArmorDestroyedFromEMPEvent;
class Animator;
class ArmorPiece;
class BaseBodyPart;
class BodyPartDamageEvent;
class Camera;
class CameraShaker;
class Connection;
class EarlierDamageEvent;
class EnergySource;
class EscortSlotTracker;
class HammerImpactEvent;
class MechBodyPart;
class PlayerCameraMover;
class RigidBody;
class Texture;
struct VoxelBeingDestroyed;

/// Owners that can take the controls from a player, and protect a robot from damage. Each owner ends only what it has
/// begun itself. So when the view has turned back from a door, a cutscene that has begun in the meantime keeps its
/// player.
enum class HeldBy : uint8_t
{
    Game,
    CutsceneCamera,
    CutsceneRole,
    Glance,
    UpgradeStation,
    PhotoMode,
};

/// A robot of any kind as an actor: its team, its life, and the virtual keys that players' input and AI both use to
/// drive it. It sits on the robot's root object, after the Entity. Exactly one driver writes its keys: the enabled
/// PlayerInputController or the enabled AIController.
///
/// Keys can be set at any time, and the robot's next command reads them. Keys called "Down" and "Up" are reset once a
/// command has read them. So no key press is lost or seen twice, no matter how frames and ticks alternate.
class Character : public EntityEventListener<CharacterState>, protected VirtualKeys
{
public:
    EnemyType CharacterType = EnemyType::None;
    EnemyCategory CharacterCategory = EnemyCategory::None;
    std::string CharacterName;
    std::shared_ptr<Texture> CharacterPortraitSprite;
    bool IsPlayerTeam = false;
    /// Not an enemy of anyone. On the player's team, it is a clone: a spare body.
    bool IsNeutral = false;
    /// Units per second.
    float MaxSpeed = 0;
    /// How far the legs can point away from the direction of the body, in degrees.
    float MaxLegsRotation = 0;
    /// How close other robots can come. 0 for no limit.
    float CollisionRadius = 0;
    // For viewers who spawn robots.
    std::string SpawnID;
    int SpawnCost = 0;
    DifficultyTier MinTwitchAutoSpawnTier = DifficultyTier::None, MaxTwitchAutoSpawnTier = DifficultyTier::None;
    int EliteBitsCost = 0;
    Ref<Object> NameTagAttachOverride;
    /// Speed of this robot when it is knocked down.
    float KickedVelocityMagnitude = 0;
    bool DisableMindTransfers = false, DisableMindTransfersIfInactive = false;
    bool CanBeEscorted = false;
    /// If true, it walks slowly if the stick is only moved a little.
    bool SupportPartialMoveSpeed = false;
    /// Fires when a repair has completed that part.
    Signal<MechBodyPart&> BodyPartFullyRepaired;

    static void Describe(TypeOf<Character>& type);

    // Identity.
    bool IsAlive() const { return _isAlive; }
    /// True if other peers do not know the robot, or no longer do.
    virtual bool IsDetached() const;
    bool IsAttachedAndAlive() const { return IsAlive() && !IsDetached(); }
    bool IsAliveAndNotAIControlled() const;
    bool IsAIControlled() const;
    bool IsAIEnabled() const;
    bool IsClone() const { return IsPlayerTeam && IsNeutral; }
    bool IsPlayer() const;
    bool IsAlivePlayer() const { return IsPlayerTeam && !IsNeutral && IsAliveAndNotAIControlled(); }
    bool IsMainPlayer() const;
    /// Players carry the same flag in every mode. In duels and last bot standing, they fight each other all the same.
    bool IsOnSameTeam(const Character& character) const;
    bool IsOnSameTeamAndNeutrality(const Character& character) const
    {
        return IsOnSameTeam(character) && IsNeutral == character.IsNeutral;
    }
    /// True if this peer's keys move it.
    bool HasLocalControl() const { return _hasLocalControl; }
    /// True if this peer writes its state. The server does so for every robot.
    bool IsEntityOwner() const { return IsOwner(); }
    /// The id of its player. Empty for other robots, and while it is detached.
    std::string GetPlayFabID() const;
    bool IsBeingSpectated() const;
    int GetMultiplayerTeamIndex() const;
    /// The empty id while it is detached.
    virtual NetworkId GetNetworkID() const;
    bool HasNetworkID(NetworkId ownerID) const;
    /// Also null if this peer controls it.
    Connection* GetControllerConnectionServer() const;
    double GetTimeSinceCreation() const { return Time().Now - _timeCreated; }
    /// Also true while it is alive.
    bool HasBeenDeadLessThan(float duration) const;
    float GetBaseMoveSpeed() const { return _moveSpeedOverride > 0 ? _moveSpeedOverride : MaxSpeed; }
    /// 0 or less restores the template's speed.
    void OverrideBaseMoveSpeed(float value) { _moveSpeedOverride = value; }
    bool IsValidMindTransferTarget() const;
    bool HasEscortSlotOpen() const;
    /// Created on first use.
    EscortSlotTracker& GetEscortSlotTracker();
    bool WasKickedByCharacter() const { return _characterWhoKickedUsServer; }
    Character* GetCharacterWhoKickedUsServer() const { return _characterWhoKickedUsServer; }
    /// Returns where the legs of a robot point that moves this way, in degrees relative to the body.
    float GetRotationDiffFromMove(bool movedThisFrame, bool isMovingBack, bool isMovingForward, bool isMovingLeft,
                                  bool isMovingRight, const Vector3& moveDirection) const;
    /// Sorts targets for an attack: first the one that fewer others target, then the closer one. Returns -1, 0 or 1.
    int CompareByTargetCountAndDistanceToThis(const Character& character1, const Character& character2) const;

    /// Where the factory placed it.
    void SetSpawnPosition(const Vector3& position) { _spawnPosition = position; }
    const Vector3& GetSpawnPosition() const { return _spawnPosition; }
    void SetHasNameTag(bool value) { _hasNameTag = value; }
    bool HasNameTag() const { return _hasNameTag; }
    void SetIsSpeaking(bool value) { _isSpeaking = value; }
    bool IsSpeaking() const { return _isSpeaking; }
    void SetIgnoreForVictoryCount(bool value) { _ignoreForVictoryCount = value; }
    bool ShouldIgnoreForVictoryCount() const { return _ignoreForVictoryCount; }
    /// It takes no damage as long as any owner protects it.
    void MakeImmuneToDamage(HeldBy owner = HeldBy::Game) { _protectedBy.insert(owner); }
    void MakeNotImmuneToDamage(HeldBy owner = HeldBy::Game) { _protectedBy.erase(owner); }
    /// One of its parts can hold it up instead of the usual root.
    void SetHasArtificialBodyPartRoot() { _hasArtificialBodyPartRoot = true; }
    bool HasArtificialBodyPartRoot() const { return _hasArtificialBodyPartRoot; }
    /// null for robots that need no energy.
    virtual EnergySource* GetEnergySource() const { return _energySource; }

    // Drivers.
    void EnableAI();
    void DisableAI();
    void DisableInput();
    void EnablePlayerInput();
    /// Its player has control as long as no owner has taken it.
    void TakeFromPlayer(HeldBy owner);
    void ReturnToPlayer(HeldBy owner);
    void WaitThenActivateAI(float waitTime);

    // Keys. Those of a rider are also passed to its mount, except for weapons and flight.
    /// -1 is backwards, 1 is forwards.
    void SetVerticalMovement(float value) { pass(&Character::_verticalMovement, value); }
    /// -1 is left, 1 right.
    void SetHorizontalMovement(float value) { pass(&Character::_horizontalMovement, value); }
    /// For keys instead of a stick. Forwards takes precedence over backwards, and right over left.
    void SetUpKeyDown(bool value);
    void SetDownKeyDown(bool value);
    void SetLeftKeyDown(bool value);
    void SetRightKeyDown(bool value);
    bool IsAnyMovementKeyDown() const
    {
        return std::abs(_verticalMovement) > 0.5f || std::abs(_horizontalMovement) > 0.5f;
    }
    /// Look input adds up until the next command.
    void SetVerticalCursorMovement(float value);
    void SetHorizontalCursorMovement(float value);
    void SetJumpKeyDown(bool value) { pass(&Character::_jumpKeyDown, value); }
    void SetAttackKeyDown(bool value) { _attackKeyDown = value; }
    void SetAttackKeyUp(bool value) { _attackKeyUp = value; }
    void SetAttackKeyHeld(bool value) { _attackKeyHeld = value; }
    void SetSecondAttackKeyDown(bool value) { pass(&Character::_secondAttackKeyDown, value); }
    void SetSecondAttackKeyUp(bool value) { pass(&Character::_secondAttackKeyUp, value); }
    void SetSecondAttackKeyHeld(bool value) { pass(&Character::_secondAttackKeyHeld, value); }
    void SetJetPackKeyHeld(bool value) { _jetpackKeyDown = value; }
    /// The next command sees the key as held, no matter how short the press was.
    void SetJetPackKeyDown(bool value) { _jetpackKeyTapped = value; }
    void SetScrollWheelDelta(float value) { _scrollWheelDelta = value; }
    void SetUseKeyDown(bool value) { pass(&Character::_isUseKeyDown, value); }
    bool GetIsUseKeyDown() const { return _isUseKeyDown; }
    void SetUseAbilityButtonDown(bool value) { pass(&Character::_isUseAbilityKeyDown, value); }
    void SetUseAbilityButtonHeld(bool value) { pass(&Character::_isUseAbilityKeyHeld, value); }
    bool IsUseAbilityButtonHeld() const { return _isUseAbilityKeyHeld; }
    void SetNextAbilityButtonDown(bool value) { _isNextAbilityKeyDown = value; }
    void SetNextWeaponButtonDown(bool value) { _isNextWeaponKeyDown = value; }
    void GoToNextWeapon() { _isNextWeaponKeyDown = true; }
    void SetTransferConciousnessButtonDown(bool value) { _isTransferConciousnessKeyDown = value; }
    void SetWeapon1ButtonDown(bool value) { _isWeapon1Down = value; }
    void SetWeapon2ButtonDown(bool value) { _isWeapon2Down = value; }
    void SetWeapon3ButtonDown(bool value) { _isWeapon3Down = value; }
    void SetWeapon4ButtonDown(bool value) { _isWeapon4Down = value; }
    void SetWeapon5ButtonDown(bool value) { _isWeapon5Down = value; }
    void SetEmoteKeyHeld(bool value) { pass(&Character::_IsEmoteKeyHeld, value); }
    void SetResetLookButtonDown(bool value) { pass(&Character::_isResetLookKeyDown, value); }
    void SetShipRollRightHeld(bool value) { _isShipRollRightHeld = value; }
    void SetShipRollLeftHeld(bool value) { _isShipRollLeftHeld = value; }
    void SetAttackShipLaserKeyDown(bool value) { _attackShipLaserDown = value; }
    void SetAttackShipLaserKeyUp(bool value) { _attackShipLaserUp = value; }
    void SetAttackShipLaserKeyHeld(bool value) { _attackShipLaserHold = value; }
    void SetAttackShipRocketKeyDown(bool value) { _attackShipRocketDown = value; }
    void SetAttackShipRocketKeyUp(bool value) { _attackShipRocketUp = value; }
    void SetAttackShipRocketKeyHeld(bool value) { _attackShipRocketHold = value; }
    /// Releases everything except the scroll wheel and the four direction keys.
    void ResetInputKeys();

    // Body parts; see CharacterDamage.cpp. Hidden parts are included, those of a rider are not.
    std::vector<MechBodyPart*> GetAllBodyParts() const;
    std::vector<BaseBodyPart*> GetAllBaseBodyParts() const;
    /// Must be called by any code that gives it a new part.
    void OnNewBodyPartCreated() { _cachedBaseBodyParts.reset(); }
    // These can return null.
    MechBodyPart* GetBodyPart(const MechBodyPartID& partID) const;
    MechBodyPart* GetBodyPart(const std::string& bodyPartName, MechBodyPartType bodyPartType) const;
    MechBodyPart* GetBodyPart(MechBodyPartType partType) const;
    Object* GetBodyPartParent(const std::string& bodyPartName) const;
    bool HasAttachedBodyPart(MechBodyPartType partType) const;
    /// Parts that have come off as a whole and have not been replaced.
    std::vector<MechBodyPartID> GetMissingBodyParts() const;
    void OnBodyPartFullyRepaired(MechBodyPart& bodyPart) { BodyPartFullyRepaired(bodyPart); }

    // Damage.
    bool HasTakenDamage() const { return !_damagedByAttackIDs.empty(); }
    /// True if it has lost the use of a part of that type.
    bool IsDamaged(MechBodyPartType partType) const { return _damagedBodyParts.contains(partType); }
    /// Called once for each attack that damages it, with the parts that came off at the first hit.
    using DamagedListener = Callback<std::span<const Ref<BaseBodyPart>>>;
    void AddDamagedListener(const DamagedListener& callback) { _damagedListeners.Add(callback); }
    void RemoveDamagedListener(const DamagedListener& callback) { _damagedListeners.Remove(callback); }

    // Damage calculated by another peer. Messages about parts that it does not have are ignored.
    void ProcessDamageEvent(const BodyPartDamageEvent& damageEvent);
    void ProcessEarlierDamageEvent(const EarlierDamageEvent& earlierDamageEvent);
    void ProcessHammerImpactEvent(const HammerImpactEvent& hammerImpactEvent);
    void ProcessDestroyArmorEvent(const std::string& bodyPartName, MechBodyPartType bodyPartType,
                                  const Vector3& impactDirection);
    void ProcessDestroyAllArmorFromEMPEvent(const AllArmorDestroyedFromEMPEvent& allArmorDestroyedEvent);
    void
    ProcessFireSpreadEvent(const std::map<MechBodyPartID, std::vector<VoxelBeingDestroyed>>& bodyPartOnFireDictionary);

    // Armour. The pieces call these when they are added and destroyed.
    void TrackArmorPiece(ArmorPiece& armorPiece);
    void OnArmorPieceDestroyed(ArmorPiece& armorPiece);
    bool HasLostAnyArmor() const { return _hasLostAnyArmor; }
    std::vector<ArmorPiece*> GetArmorPieces() const;
    std::vector<ArmorPiece*> GetArmorPiecesShieldingPart(MechBodyPartType shieldingBodyPart) const;
    std::set<MechBodyPartType> GetBodyPartTypesCoveredByArmor() const;
    /// Plays no sounds or effects.
    void DestroyAllArmor(const Vector3& impactDirection);

    // Life and death.
    /// Called on a client when the server has killed the robot, and all messages about its damage have arrived.
    void OnLastWoundTold() { _isLastWoundTold = true; }
    bool IsLastWoundTold() const { return _isLastWoundTold; }
    /// Only has an effect once; a dead robot stays dead.
    void Kill(Character* killer, DamageSourceType damageSourceType, int attackID);
    void DestroyIfAlive();
    /// Burns through all its joints.
    void ExplodeCharacter();
    /// Cracks each of its parts in two.
    void ExplodeAllBodyParts();
    /// Called once, when it dies.
    void AddDeathListener(const Callback<>& callback) { _deathListeners.Add(callback); }
    void RemoveDeathListener(const Callback<>& callback) { _deathListeners.Remove(callback); }
    /// Can be null. If a mount has killed it, this is the player riding that mount.
    Character* GetKiller() const;
    DamageSourceType GetKilledByDamageSourceType() const { return _killedByDamageSourceType; }
    int GetKilledByAttackID() const { return _killedByAttackID; }

    // Behaviour that differs between kinds of robots.
    virtual bool IsInitialized() const { return true; }
    virtual void SetMovementSimulationDisabled(bool /*value*/) {}
    /// Called after each hit on a living robot. Lost parts can already belong to other robots, or be destroyed.
    virtual void OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart,
                                    std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                                    const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                                    Character* damageOrigin, DamageSourceType damageSourceType);
    virtual bool WasAttackIDJustDeflected(int /*attackID*/) const { return false; }
    virtual void SetStunned(float /*stunDuration*/) {}
    virtual void PlayArmorShatteredAnimation(const Vector3& /*impactDirection*/) {}
    virtual void OnAttemptedToAddArmorPieces() {}
    /// Templates of the armour pieces that fit it.
    virtual std::vector<Ref<Object>> GetArmorTemplatesUsed() const;
    virtual void SetVelocity(const Vector3& value);
    virtual void AddVelocity(const Vector3& velocityToAdd);
    virtual Vector3 GetVelocity() const;
    virtual bool IsImmuneToDamage() const { return !_protectedBy.empty(); }
    /// Knocks it over.
    virtual void SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                             float verticalForceAddition, Character* characterWhoKickedUs);
    virtual MechBodyPart* GetCentralBodyPartForExplosion() const;
    virtual bool CanUseGyro() const { return false; }
    virtual bool IsOnFloorFromKick() const { return false; }
    virtual Vector3 GetPositionForAIToAimAt(bool /*isRangedAttack*/) const { return Position(); }
    virtual Vector3 GetPositionToDeflectArrowsAt() const { return Position(); }
    virtual bool IsGrabbedByGarbageBot() const { return false; }
    virtual Object* GetNameTagAttachOverride() const { return NameTagAttachOverride; }
    /// Factor for its look speed.
    virtual float GetLookMultiplierVertical() const { return 1; }
    virtual float GetLookMultiplierHorizontal() const { return 1; }
    /// The template of the camera holder for players in this kind of robot. Throws for kinds that players cannot be in.
    virtual Object* GetCameraHolderTemplate() const;
    virtual Vector3 GetPositionForCharacterCollisionRadiusCheck(const Character& /*askingCharacter*/) const
    {
        return Position();
    }

    // The camera that it carries for its player; see CharacterCamera.cpp.
    void SetPlayerCameraEnabled(bool isEnabled);
    virtual void SetCameraAnimatorEnabled(bool value);
    Found<Camera> GetPlayerCamera() const { return _playerCamera.Get(); }
    Found<PlayerCameraMover> GetCameraMover() const { return _cameraMover.Get(); }
    Found<CameraShaker> GetCameraShaker() const { return _cameraShaker.Get(); }
    /// These lend the camera to another object and take it back. The move takes `moveTime` seconds.
    void ReparentCamera(Object& newCameraParent, float moveTime, bool updateRotation, Callback<> completeCallback = {});
    bool IsCameraChildOf(const Object& parentTransform) const;
    bool HasLentCamera() const
    {
        return _playerCamera && _playerCameraParent && !IsCameraChildOf(*_playerCameraParent);
    }
    void MovePlayerCameraBack(float moveTime);
    void MovePlayerCameraBackNextFrame(float moveTime);
    /// Takes over the view from the current main camera.
    void DisableAnyMainCameraAndMovePlayerCameraBack(float moveTime);
    /// The camera turns towards the target until the target is cleared.
    void SetCameraLookAtTarget(Object* target);
    void ClearCameraLookAtTarget() { _cameraLookAtTarget = nullptr; }
    void SetCameraLookAtSpeedMultiplier(float value) { _cameraLookAtSpeedMultiplier = value; }
    /// Call this before a blow turns the robot. The player's view does not jump with it, but swings round after it.
    void SwingCamera();
    /// Leaves the camera behind in the level to watch. Returns false if it stays on the body.
    virtual bool ReparentCameraAndAnimateForDeath(Character* killerToLookAt);

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;
    void Attached() override;
    void Detached() override;
    void ControlGained() override;
    void ControlLost() override;

protected:
    virtual void onDeath(Character* killer, DamageSourceType damageSourceType, int attackID);
    /// Called on the server of a match, a few seconds after its death.
    virtual void serverDestroyOrDetachCharacterAfterDeath();
    /// True if the object, and everything below it, is not part of its body.
    virtual bool isChildTransformSeparateEntity(const Object& childTransform) const;

    /// Creates the camera holder below the robot.
    void createPlayerCamera(bool startEnabled);
    /// Call this once per tick. The view follows the height of the feet with a short delay, so that stairs do not shake
    /// it and jumps have weight.
    void softenCameraHeight();
    void updateCameraLookAt();
    /// Call this in each frame, once the robot has its new direction.
    void updateCameraSwing();
    Ref<Object> _cameraHolderTransform;
    Ref<Animator> _cameraHolderAnimator;
    Ref<Camera> _playerCamera;
    /// The usual parent of the camera.
    Ref<Object> _playerCameraParent;
    Ref<PlayerCameraMover> _cameraMover;
    Ref<CameraShaker> _cameraShaker;
    Ref<Object> _cameraLookAtTarget;
    Vector3 _cameraHolderDefaultPosition;
    /// The height of the feet, smoothed once and smoothed twice.
    float _softHeight = 0, _softerHeight = 0;
    bool _disablePlayerCameraWhenCreated = false;
    bool _hasCameraRotationBeenOverridden = false;
    float _cameraLookAtSpeedMultiplier = 0;
    float _cameraRotationOffsetY = 0, _cameraCinematicRotationSpeed = 0;
    float _secondsToSwing = 0;
    /// While the camera swings, the direction in the last picture of the robot or mount that carries it.
    float _carrierYaw = 0;

    Ref<RigidBody> _rigidBody;
    Ref<AIController> _aiController;
    Ref<EnergySource> _energySource;
    Ref<EscortSlotTracker> _escortSlotTracker;

    /// The mount, while this robot is riding one.
    Ref<Character> _forwardKeysToCharacter;

    bool _isAlive = true;
    bool _isDetached = false;
    bool _hasLocalControl = false, _hasEverHadLocalControl = false;
    double _timeCreated = 0;
    double _timeOfDeath = 0;
    Vector3 _spawnPosition;
    double _timeKilledByServer = -1;
    bool _isLastWoundTold = false;
    float _moveSpeedOverride = -1;
    Ref<Character> _killer;
    DamageSourceType _killedByDamageSourceType = DamageSourceType::None;
    int _killedByAttackID = -1;
    Ref<Character> _characterWhoKickedUsServer;
    Signal<> _deathListeners;
    std::set<MechBodyPartType> _damagedBodyParts;
    std::set<MechBodyPartID> _severedBodyParts; // including those that have been replaced
    bool _hasNameTag = false;
    bool _isSpeaking = false;
    bool _ignoreForVictoryCount = false;
    bool _hasArtificialBodyPartRoot = false;
    std::set<HeldBy> _protectedBy, _takenBy;

private:
    /// Sets a key on this robot and on the whole chain of its mounts.
    template <class Keys, class T>
    void pass(T Keys::*key, T value)
    {
        for (Character* robot = this; robot; robot = robot->_forwardKeysToCharacter)
            robot->*key = value;
    }
    Routine waitThenActivateAI(float waitTime);
    void onHasBeenKilledChanged();
    /// True if the server has killed it, and no message that is still on its way would kill it here.
    bool hasBeenKilledByServer() const;
    void leaveSessionAfterDeath();
    Routine waitThenLeaveSession();

    std::set<int> _damagedByAttackIDs;
    Signal<std::span<const Ref<BaseBodyPart>>> _damagedListeners;
    std::vector<Ref<ArmorPiece>> _armorPieces;
    bool _hasLostAnyArmor = false;
    mutable std::optional<std::vector<Ref<BaseBodyPart>>> _cachedBaseBodyParts;
    /// On a client, after its death: they continue to burn, in a separate wreck.
    std::vector<Ref<MechBodyPart>> _partsAtDeath;
};

} // namespace tarnwick
