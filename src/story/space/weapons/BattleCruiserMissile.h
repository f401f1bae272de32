#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Asteroid;
class BattleCruiserController;
class Character;
class PooledTemplateReference;
class TrailRenderer;

/// Waits on a launcher, drops away from the ship, and then seeks the enemy ship or marked asteroid that it faces most
/// directly. A ship can shake it off by turning away sharply enough.
class BattleCruiserMissile : public Component
{
public:
    float ForwardAcceleration = 0;
    float MaxSpeed = 0;
    /// Degrees per second, for the missiles of all other ships and for the player's.
    float SeekTargetSpeed = 0, SeekTargetSpeedPlayer = 0;
    float DistanceToDetonate = 0;
    /// It detonates after looking for a target for this long.
    float AutoDetonateAfterSeconds = 0;
    float StartDownVelocity = 0, StartForwardVelocity = 0;
    Ref<TrailRenderer> TrailEnemy, TrailPlayer;
    /// Seconds after the launch.
    float TimeBeforeAcceleration = 0;

    static void Describe(TypeOf<BattleCruiserMissile>& type);

    /// Places the missile on a launcher.
    void Initialize(BattleCruiserController& owner, Object& spawnAtTransform);
    void LaunchMissile();
    bool HasBeenLaunched() const { return _hasBeenLaunched; }
    /// Removes the missile without an explosion.
    void DestroyOrReturnToPool();
    /// Called when it is shot down. The explosion still affects a player's ship nearby.
    void DetonateFromWeaponContact();

    const Vector3& GetVelocity() const { return _velocity; }
    Character* GetOwner() const;
    bool IsFiredByPlayerTeam() const;

    void OnPhysicsStep() override;
    void OnDisabled() override { removeIndicator(); }

private:
    void updateSeekingTarget();
    void seek(const Vector3& aimPoint);
    void lookForTarget();
    /// Lasers can detonate only flying missiles. On a launcher, a missile cannot be hit by itself.
    void setHittable(bool isHittable);
    void showTrail(const Ref<TrailRenderer>& trail, bool isShown);
    void removeIndicator();
    void createExplosionVFXAndDestroy();

    Vector3 _velocity;
    Ref<BattleCruiserController> _owner, _targetCharacter;
    Ref<Asteroid> _targetAsteroid;
    double _timeToTryToFindNextTarget = 0, _missileLaunchTime = 0;
    float _timeLookingForTarget = 0;
    bool _isAccelerating = false, _hasBeenLaunched = false;
    Ref<Object> _inidcatorTransform;
    Ref<PooledTemplateReference> _poolReference;
};

} // namespace tarnwick
