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

/// A space ship of any size, from the smallest fighter to the flagship. There is no friction: it keeps its velocity
/// until its engines or a collision change it. It is controlled with the same keys as a robot: looking turns it, moving
/// accelerates it, and the dash key uses energy to gain speed.
///
/// Its body is a BattleCruiserCharacterModel on a child object, which has the weapons and the shields. It is created in
/// the ship's first frame.
class BattleCruiserController : public Character
{
public:
    // Shown on its marker while it speaks.
    std::shared_ptr<Sprite> PortraitSprite;
    SpeakerNames SpeakerName = SpeakerNames::None;
    std::vector<BattleCruiserWeaponType> EquippedWeapons;
    Ref<BattleCruiserCharacterModel> CharacterModelTemplate;
    /// Used instead on machines that are more powerful than a console. May be null.
    Ref<BattleCruiserCharacterModel> CharacterModelTemplatePC;
    /// For ships other than the player's. May be null.
    Ref<BattleCruiserLocationUIMarker> LocationUIMarkerTemplate;
    /// Degrees per unit of cursor movement: with a mouse, a touch screen or an AI, and with a controller stick.
    float RotationPerCursorMovement = 0, RotationPerControllerMovement = 0;
    /// Units per second squared.
    float ForwardAcceleration = 0, SidewaysAcceleration = 0;
    /// Degrees per second.
    float RollSpeed = 0;
    /// Units per second.
    float MaxVelocity = 0;
    /// A ship that hits another one at more than this speed during a dash rams it.
    float MinVelocityForRamDamage = 0;
    /// A factor for dashes at the insane difficulty of the story.
    float InsaneMaxVelocityMultiplier = 1;
    float DashMaxVelocity = 0, DashAcceleration = 0;
    /// The energy used per second, and the energy needed to begin.
    float DashEnergyDrain = 0, MinEnergyToDash = 0;
    float StartEnergy = 0;
    /// Pushes floating debris out of its way. May be null.
    Ref<Object> BattlecruiserGarbagePusher;
    float WaitBeforeReplacingRepairRobot = 0;

    static void Describe(TypeOf<BattleCruiserController>& type);

    bool HasInitializedCharacterModel() const { return _hasInitializedCharacterModel; }
    BattleCruiserCharacterModel* GetCharacterModel() const { return _characterModel; }
    /// True while it turns more slowly because the player has an enemy in their sights.
    bool IsAimAssistOn() const { return _usingAimAssist; }

    // Energy. A ship without an EnergySource always has enough.
    bool CanAffordEnergyCost(float energyCost) const;
    void ConsumeEnergy(float energyCost);

    // Shields. These do nothing for a ship without shields.
    bool HasShields() const;
    void DealShieldDamageFromLaser(float shieldDamageMultiplier);
    void DealShieldDamage(float shieldDamage);
    void OverrideShieldPower(float shieldPower);

    // Damage.
    void OnHitByMissile(BattleCruiserMissile& missile);
    void TakeDamageFromRamming(Character& characterCollidingWithUs);

    // Called by its repair robot.
    void OnRepairRobotReturnedToShip();
    void OnRepairRobotDestroyed();

    /// Its marker shows the speaker.
    void PlaySpeechSequence(const std::string& sequenceID, Component* sender);
    // For the scene in which the player's camera looks at the bridge.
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
    /// The part of its velocity that its engines have not caused. Only collisions, missiles and the like change it.
    Vector3 GetVelocityFromBlows() const { return _velocity - _velocityFromEngines; }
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

    // Called every frame.
    void steer();
    float updateAimAssist();
    float turnRateOfAI() const;

    // Called every tick.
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
    /// Includes the sudden loss of speed at the end of a dash.
    Vector3 _velocityFromEngines;
    bool _isDashing = false;
    float _shipRotationXSinceLastEngineRotation = 0;
    double _lastRamCollisionTime = -1000;
    double _pushBackCheckTimer = 0;
    Ref<BattleCruiserController> _nearestCharacter;
    Ref<BattleCruiserLocationUIMarker> _locationMarker;
    /// True if the hull has been damaged since a robot last repaired it completely.
    bool _isHullDamaged = false;
    Ref<SpaceRepairRobot> _spaceRepairRobot;
    float _tempMaxVelocityStartValue = 0, _tempMaxVelocityDuration = 0;
    double _startTimeForTempMaxVelocity = 0;
    bool _isMovementSimulationDisabled = false;
    bool _hasAddedEventListeners = false;
    /// 0 if none has been destroyed yet.
    double _timeOfRepairRobotDeath = 0;
    double _lastPlanetCollisionSoundTime = -1000;
    Ref<Character> _enemyCharacterClosestToCenterView;
    double _timeToRefreshCenterViewCharacter = 0;
    float _currentAimAssistMultiplier = 1;
    bool _usingAimAssist = false;
};

} // namespace tarnwick
