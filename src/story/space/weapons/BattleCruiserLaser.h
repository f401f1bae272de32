#pragma once
#include "story/space/weapons/BattleCruiserMountedWeapon.h"

namespace tarnwick
{

class Animator;
struct Hit;

/// Fires one beam per shot, for the duration of its animation. The beam drains the first shield that it hits, detonates
/// missiles, and cuts voxels out of hulls and rocks.
class BattleCruiserLaser : public BattleCruiserMountedWeapon
{
public:
    /// Shown while it fires. The scale of this object along z is the length of the beam.
    Ref<Object> LaserBeamObject;
    /// The animator of the beam. Its state "Fire" ends with OnLaserAnimationFinished.
    Ref<tarnwick::Animator> Animator;
    /// How much a shot slows down its own ship.
    float OneLaserPushbackVelocity = 0;
    float RigidBodyImpactForce = 0;
    float AnimationSpeedMultiplier = 1;
    float ShieldDamageMultiplier = 1;

    static void Describe(TypeOf<BattleCruiserLaser>& type);

    void Initialize(BattleCruiserController& owner) override;
    void OnLaserAnimationFinished();
    void OnFrame() override;
    void OnDestroyed() override;

protected:
    void onFireWeaponStarted(const Kinds& weaponsAlreadyFired) override;

private:
    /// True if the beam ends at a shield or a missile.
    bool tryHitShield();
    bool tryHitBodies();
    /// Cuts everything between the direction of the last frame and the current one.
    bool sweepBodies(const Quaternion& from);
    bool tryCut(const Hit& hit);
    void playBlast() const;
    void setReach(float length);
    void moveImpactVFX(const Vector3& position);
    void tryRemoveImpactVFX();
    void emitShieldSparks(const Vector3& position);
    void emitFire(const Vector3& position) const;

    int _currentAttackID = -1;
    Quaternion _lastRotation;
    Ref<Object> _impactVFX;
    double _timeOfShowImpactVFX = 0, _lastShieldVFXTime = 0;
};

/// On the object with the animator of a beam.
class BattleCruiserLaserAnimationCallbacks : public Component
{
public:
    Ref<BattleCruiserLaser> Laser;

    static void Describe(TypeOf<BattleCruiserLaserAnimationCallbacks>& type);
    void OnLaserAnimationFinished() { Laser->OnLaserAnimationFinished(); }
};

} // namespace tarnwick
