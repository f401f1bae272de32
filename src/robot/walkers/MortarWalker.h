#pragma once
#include "robot/character/Character.h"

namespace tarnwick
{

class CharacterCapsule;
class ExplodeWhenCut;
class ParticleSystem;
class SpiderBodyBalancer;
class WorldAudioSource;

/// A turret on four legs. The attack key fires a volley of bombs in a high arc, and holding the second attack key fires
/// the machine gun. Its driver aims the head. A SpiderBodyBalancer carries it. The server moves it, and other peers
/// show its replicated state.
class MortarWalker : public Character
{
public:
    Ref<Object> Head;
    /// Bombs leave it along its up axis, bullets along its forward axis.
    Ref<Object> ProjectileSpawnPoint;
    float HeadRotationSpeed = 0;
    /// Fraction of its angles that the head loses per second while the body turns to follow it.
    float HeadRotationRestoreSpeed = 0;
    Ref<ParticleSystem> FireVFX;
    Ref<Object> MachineGunFireVFX, MachineGunWarmupVFX;
    float MachineGunWarmupTime = 0;
    /// If true, the body turns to follow the head, in jerks.
    bool ResetRotation = true;
    float TimeBetweenRotations = 0, TimeToRotate = 0;
    /// Number of bombs in a volley, and how many a tube fires before it is the next one's turn.
    int NumProjectiles = 1, NumProjectilesBeforeNextFireLocation = 0;
    float WaitBetweenProjectiles = 0;
    /// The bombs of a volley fly with increasing fractions of the aimed speed. This is added to each fraction.
    float VelocityOffset = 0;
    float DefaultVelocity = 0;
    Ref<MechBodyPart> HeadBodyPart, CentralBodyPartForExplosion;
    /// The speed at which it hops with each volley.
    float FireYVelocity = 0;
    /// Degrees per second.
    Vector3 MachineGunRotationSpeed;
    Ref<Object> MachineGunBarrel;
    /// Becomes its wreck.
    Ref<Object> RootBodyTransform;
    /// Its weak spots.
    std::vector<Ref<ExplodeWhenCut>> EnergyCrystals;
    bool KillOnAllEnergyCrystalsDestroyed = false;
    float WaitBetweenMachineGunBullets = 0;
    bool CreateExplosionOnDeath = false;
    Ref<Object> ExplosionSpawnPoint;
    /// Bombs leave these along their forward axes. If empty, only the spawn point is used.
    std::vector<Ref<MechBodyPart>> BodyPartsToFireGrenadesFrom;
    bool UseMindSpaceGrenade = false;

    static void Describe(TypeOf<MortarWalker>& type);

    // Aiming.
    /// Call this in every frame. The head moves gradually towards these angles, which are in degrees relative to the
    /// body.
    void RotateHeadTowards(float relativeRotationX, float relativeRotationY);
    Vector3 GetFireDirection() const;
    Vector3 GetFirePosition() const { return ProjectileSpawnPoint->Position(); }
    void SetProjectileVelocity(float value) { _projectileVelocity = value; }
    bool IsHeadOnGround() const;
    float GetHeadDistanceToGround() const;

    void Attached() override;
    void SimulateOwner() override;
    void OnCreated() override;
    void OnStarted() override;
    void OnDisabled() override { stopMachineGun(); }
    void OnDestroyed() override;
    void SetMovementSimulationDisabled(bool value) override;
    void OnBodyPartsDamaged(BaseBodyPart& damagedBodyPart, std::span<const Ref<BaseBodyPart>> disconnectedBodyParts,
                            const Vector3& impactDirection, int attackID, bool knockbackOnImpact,
                            Character* damageOrigin, DamageSourceType damageSourceType) override;
    void SetVelocity(const Vector3& value) override;
    void AddVelocity(const Vector3& velocityToAdd) override;
    Vector3 GetVelocity() const override;
    MechBodyPart* GetCentralBodyPartForExplosion() const override;
    Vector3 GetPositionForAIToAimAt(bool isRangedAttack) const override;
    Vector3 GetPositionToDeflectArrowsAt() const override { return GetPositionForAIToAimAt(true); }
    Vector3 GetPositionForCharacterCollisionRadiusCheck(const Character& askingCharacter) const override;

protected:
    void onDeath(Character* killer, DamageSourceType damageSourceType, int attackID) override;

private:
    // Bombs.
    void fireVolley();
    Routine fireProjectiles();
    void playFireEffect();
    /// The tube whose turn it is; null when it fires from its spawn point.
    MechBodyPart* launchTube() const;
    void goToNextLaunchTube();
    void createBomb(const Vector3& fireVector);

    // The gun.
    void simulateMachineGun();
    void stopMachineGun();
    void fireBullet();

    void walk();
    void dieWithoutLegs();
    void turnBodyAfterHead();
    void placeHead();
    void followUndersideOfHead();
    bool isPowerCrystalAmong(const BaseBodyPart& damaged, std::span<const Ref<BaseBodyPart>> disconnected) const;
    void explode();
    void leaveWreck();
    void onRootRotationChanged();
    void onHeadRotationChanged();
    void onFiredProjectileCountChanged();

    float _relativeHeadRotationY = 0, _relativeHeadRotationX = 0;
    float _projectileVelocity = 0;
    double _lastRotationTime = 0;
    float _rotationSpeed = 0;
    Ref<SpiderBodyBalancer> _bodyBalancer;
    MortarWalkerState* _state = nullptr;
    float _lastHeadMinLocalYDistance = 0;
    Ref<CharacterCapsule> _characterController;
    double _lastMachineGunFireTime = 0;
    Ref<WorldAudioSource> _machineGunAudioSource;
    bool _hasDamagedMachineGun = false;
    int _bodyPartGrenadeFireIndex = 0, _projectileFireCount = 0;
    float _secondsBrokenDown = 0;
    Ref<Character> _lastAttacker;
    /// When the gun started to turn; negative while it rests.
    double _startMachineGunFireTime = -1;
};

} // namespace tarnwick
