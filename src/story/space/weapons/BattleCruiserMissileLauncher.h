#pragma once
#include "story/space/weapons/BattleCruiserMountedWeapon.h"

namespace tarnwick
{

class BattleCruiserMissile;

/// On the part of a ship that holds a launcher. A launch makes it swing out and back.
class BattleCruiserMissileWing : public Component
{
public:
    /// Degrees: its rest position, and how far it may swing from there.
    float IdleRotationZ = 0, MaxDistanceFromIdle = 25;
    /// Degrees per second squared.
    float AccelerationToNormal = 500;
    /// Degrees per second; negative on the left side.
    float RotationSpeedZFromMissileFire = 110;
    /// Within this distance of its rest position it is slowed down by this fraction per second.
    float DampenRange = 12, DampenAmount = 3;

    static void Describe(TypeOf<BattleCruiserMissileWing>& type);
    void OnMissileFired() { _angularVelocityZ += RotationSpeedZFromMissileFire; }
    void OnPhysicsStep() override;

private:
    float _angularVelocityZ = 0;
};

/// Holds one visible missile at a time.
class BattleCruiserMissileLauncher : public BattleCruiserMountedWeapon
{
public:
    /// May be null.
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
