#pragma once
#include "presentation/speech/SpeakerNames.h"
#include "robot/character/Character.h"
#include "story/space/weapons/BattleCruiserWeaponType.h"

namespace tarnwick
{

class BattleCruiserCharacterModel;
class BattleCruiserLocationUIMarker;
class BattleCruiserMissile;
class BattleCruiserShields;
class SpaceRepairRobot;
class Sprite;

/// A space ship, from the smallest fighter to the flagship. Nothing brakes it: it keeps its speed until its engines or
/// something in its way change it. Whoever drives it presses the same keys as in a robot: looking turns it, moving
/// pushes it, the dash key burns energy for speed.
///
/// Its body hangs below it as a BattleCruiserCharacterModel, which has the weapons and the shields; it is made in the
/// ship's first frame.
class BattleCruiserController : public Character
{
public:
    // On its marker while it speaks.
    std::shared_ptr<Sprite> PortraitSprite;
    SpeakerNames SpeakerName = SpeakerNames::None;
    std::vector<BattleCruiserWeaponType> EquippedWeapons;
    Ref<BattleCruiserCharacterModel> CharacterModelTemplate;
    /// In its place where there is more power than on a console. May be none.
    Ref<BattleCruiserCharacterModel> CharacterModelTemplatePC;
    /// Of ships that are not the player's. May be none.
    Ref<BattleCruiserLocationUIMarker> LocationUIMarkerTemplate;
    /// Degrees for each unit of looking: with a mouse, a finger or a mind, and with a stick.
    float RotationPerCursorMovement = 0, RotationPerControllerMovement = 0;
    /// Units a second squared.
    float ForwardAcceleration = 0, SidewaysAcceleration = 0;
    /// Degrees a second.
    float RollSpeed = 0;
    /// Units a second.
    float MaxVelocity = 0;
    /// Who meets another ship faster than this in a dash, rams it.
    float MinVelocityForRamDamage = 0;
    /// Of dashes, where the story is insanely hard.
    float InsaneMaxVelocityMultiplier = 1;
    float DashMaxVelocity = 0, DashAcceleration = 0;
    /// A second, and to begin with.
    float DashEnergyDrain = 0, MinEnergyToDash = 0;
    float StartEnergy = 0;
    /// Clears its way of what floats about. May be none.
    Ref<Object> BattlecruiserGarbagePusher;
    float WaitBeforeReplacingRepairRobot = 0;

    static void Describe(TypeOf<BattleCruiserController>& type);

    bool HasInitializedCharacterModel() const { return _hasInitializedCharacterModel; }
    BattleCruiserCharacterModel* GetCharacterModel() const { return _characterModel; }
    /// It turns slower, because the player has an enemy in sight.
    bool IsAimAssistOn() const { return _usingAimAssist; }

    // Energy. A ship without a source has always enough.
    bool CanAffordEnergyCost(float energyCost) const;
    void ConsumeEnergy(float energyCost);

    // Shields. Calls to ships without any do nothing.
    bool HasShields() const;
    void DealShieldDamageFromLaser(float shieldDamageMultiplier);
    void DealShieldDamage(float shieldDamage);
    void OverrideShieldPower(float shieldPower);

    // What hits it.
    void OnHitByMissile(BattleCruiserMissile& missile);
    void TakeDamageFromRamming(Character& characterCollidingWithUs);

    // The robot that mends it.
    void OnRepairRobotReturnedToShip();
    void OnRepairRobotDestroyed();

    /// Its marker shows who speaks.
    void PlaySpeechSequence(const std::string& sequenceID, Component* sender);
    // While the player's camera has a look at the bridge.
    void PlayCameraBridgeIntroAnimation() { setCameraFlag("IsZoomedInToBridge", true); }
    void PlayCameraBackToShipAnimation() { setCameraFlag("IsZoomedInToBridge", false); }

    void Attached() override;
    void OnEnabled() override;
    void OnDisabled() override { destroyLocationMarker(); }
    void OnDestroyed() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    void SetMovementSimulationDisabled(bool value) override;
    void SetVelocity(const Vector3& value) override { _velocity = value; }
    void AddVelocity(const Vector3& velocityToAdd) override { _velocity += velocityToAdd; }
    Vector3 GetVelocity() const override { return _velocity; }
    void OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                            const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                            Character* damageOrigin, DamageSourceType damageSourceType) override;
    bool CanUseGyro() const override { return true; }
    Object* GetCameraHolderTemplate() const override;

protected:
    void onDeath(Character* killer, DamageSourceType damageSourceType, int attackID) override;
    bool isChildTransformSeparateEntity(const Object& childTransform) const override;

private:
    void createCharacterModel();
    void setCameraFlag(const char* name, bool value);

    // Each frame.
    void steer();
    float updateAimAssist();
    float turnRateOfMinds() const;

    // Each tick.
    void updateDash(float step);
    void thrust(float step);
    void updateEngineNozzles(float step);
    float getMaxVeclocity() const;
    void trySetTemporaryMaxVelocityFromCollision();
    void collideWithShips(float step);
    void bounceOff(BattleCruiserController& other, const Vector3& way);
    void ram(BattleCruiserController& other);
    void collideWithPlanets();

    // Fighting; see BattleCruiserCombat.cpp.
    BattleCruiserShields* shields() const;
    void fireWeaponsFromKeys();
    bool tryFireAllWeapons(bool isPrimaryAttack, bool isAttackKeyHeld);
    void trySendOutRepairRobot();
    void tryCreateLocationMarker();
    void destroyLocationMarker();
    void showPortrait();
    void onSpeechSequenceStarted(Component* sender);

    bool _hasInitializedCharacterModel = false;
    Ref<BattleCruiserCharacterModel> _characterModel;
    double _lastTimeHitByMissile = -1000;
    Vector3 _velocity;
    bool _isDashing = false;
    float _shipRotationXSinceLastEngineRotation = 0;
    double _lastRamCollisionTime = -1000;
    double _pushBackCheckTimer = 0;
    Ref<BattleCruiserController> _nearestCharacter;
    Ref<BattleCruiserLocationUIMarker> _locationMarker;
    /// Since a robot has last mended all of it.
    bool _isHullDamaged = false;
    Ref<SpaceRepairRobot> _spaceRepairRobot;
    float _tempMaxVelocityStartValue = 0, _tempMaxVelocityDuration = 0;
    double _startTimeForTempMaxVelocity = 0;
    bool _isMovementSimulationDisabled = false;
    bool _hasAddedEventListeners = false;
    /// 0 before any was destroyed.
    double _timeOfRepairRobotDeath = 0;
    double _lastPlanetCollisionSoundTime = -1000;
    Ref<Character> _enemyCharacterClosestToCenterView;
    double _timeToRefreshCenterViewCharacter = 0;
    float _currentAimAssistMultiplier = 1;
    bool _usingAimAssist = false;
};

} // namespace tarnwick
