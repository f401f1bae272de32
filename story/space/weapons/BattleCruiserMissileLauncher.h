#pragma once
#include "story/space/weapons/BattleCruiserMountedWeapon.h"

namespace tarnwick
{

class BattleCruiserMissile;

/// On the part of a ship that a launcher hangs on: a launch kicks it, and it swings back.
class BattleCruiserMissileWing : public Component
{
public:
    /// Degrees: how it rests, and how far it may swing.
    float IdleRotationZ = 0, MaxDistanceFromIdle = 25;
    /// Degrees a second squared.
    float AccelerationToNormal = 500;
    /// Degrees a second; below zero on the left side.
    float RotationSpeedZFromMissileFire = 110;
    /// So near to its rest it is braked, by this share a second.
    float DampenRange = 12, DampenAmount = 3;

    static void Describe(TypeOf<BattleCruiserMissileWing>& type);
    void OnMissileFired() { _angularVelocityZ += RotationSpeedZFromMissileFire; }
    void OnPhysicsStep() override;

private:
    float _angularVelocityZ = 0;
};

/// Has one missile at a time, which one sees.
class BattleCruiserMissileLauncher : public BattleCruiserMountedWeapon
{
public:
    /// May be none.
    Ref<BattleCruiserMissileWing> Wing;

    static void Describe(TypeOf<BattleCruiserMissileLauncher>& type);

    void Initialize(BattleCruiserController& owner) override;
    void SetDamaged() override;
    void OnFrame() override;
    void OnDestroyed() override;

protected:
    void onFireWeaponStarted(const Kinds& weaponsAlreadyFired) override;

private:
    void load();
    void unload();

    Ref<BattleCruiserMissile> _missile;
};

} // namespace tarnwick
