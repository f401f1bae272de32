#include "story/space/weapons/BattleCruiserMissileLauncher.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/NumberUtils.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/weapons/BattleCruiserMissile.h"

namespace tarnwick
{

// --- The wing ---

void BattleCruiserMissileWing::Describe(TypeOf<BattleCruiserMissileWing>& type)
{
    using Self = BattleCruiserMissileWing;
    type.Field("IdleRotationZ", &Self::IdleRotationZ);
    type.Field("MaxDistanceFromIdle", &Self::MaxDistanceFromIdle);
    type.Field("AccelerationToNormal", &Self::AccelerationToNormal);
    type.Field("RotationSpeedZFromMissileFire", &Self::RotationSpeedZFromMissileFire);
    type.Field("DampenRange", &Self::DampenRange);
    type.Field("DampenAmount", &Self::DampenAmount);
}

void BattleCruiserMissileWing::OnPhysicsStep()
{
    constexpr float bounce = 0.2f;
    const float step = Time().Step, roll = Self().LocalEuler().Z;
    const float error = DeltaAngle(roll, IdleRotationZ), distance = std::abs(error);
    const float push = (error > 0 ? 1.0f : -1.0f) * AccelerationToNormal * step;
    if (distance < DampenRange)
        _angularVelocityZ = (_angularVelocityZ + push * distance / DampenRange) * (1 - step * DampenAmount);
    else
        _angularVelocityZ += push;

    // Relative to the rest position, so that the limits apply wherever that is.
    float fromIdle = NumberUtils::ClampMinus180To180(_angularVelocityZ * step - error);
    if (fromIdle < -MaxDistanceFromIdle)
    {
        fromIdle = -MaxDistanceFromIdle;
        _angularVelocityZ = std::abs(_angularVelocityZ) * bounce;
    }
    else if (fromIdle > MaxDistanceFromIdle)
    {
        fromIdle = MaxDistanceFromIdle;
        _angularVelocityZ = std::abs(_angularVelocityZ) * -bounce;
    }
    Self().SetLocalEuler({0, 0, NumberUtils::ClampMinus180To180(IdleRotationZ + fromIdle)});
}

// --- The launcher ---

void BattleCruiserMissileLauncher::Describe(TypeOf<BattleCruiserMissileLauncher>& type)
{
    type.Base<BattleCruiserMountedWeapon>();
    type.Field("Wing", &BattleCruiserMissileLauncher::Wing);
}

void BattleCruiserMissileLauncher::Initialize(BattleCruiserController& owner)
{
    BattleCruiserMountedWeapon::Initialize(owner);
    if (!IsDamagedOrDisabled())
        load();
}

void BattleCruiserMissileLauncher::load() { _missile = SpaceCombatManager::Instance()->SpawnMissile(*_owner, Self()); }

void BattleCruiserMissileLauncher::unload()
{
    if (_missile)
        _missile->DestroyOrReturnToPool();
    _missile = nullptr;
}

void BattleCruiserMissileLauncher::OnFrame()
{
    if (_owner && !_missile && !IsDamagedOrDisabled() && Time().Now > _lastFireTime + ActivationCooldown)
        load();
}

void BattleCruiserMissileLauncher::onFireWeaponStarted(const Kinds&)
{
    constexpr float heardFarther = 2;
    AudioManager::Instance()->PlayClipAtTransform(AudioLibrary::Instance()->MortarFire, Self(), 0, false, heardFarther);
    if (!_missile)
        load(); // in the tick in which it becomes ready, the next missile is not there yet
    if (_missile)
    {
        _missile->LaunchMissile();
        _missile = nullptr;
        if (Wing)
            Wing->OnMissileFired();
    }
    _isFiringWeapon = false;
}

void BattleCruiserMissileLauncher::SetDamaged()
{
    BattleCruiserMountedWeapon::SetDamaged();
    unload();
}

void BattleCruiserMissileLauncher::OnDestroyed()
{
    BattleCruiserMountedWeapon::OnDestroyed();
    unload();
}

} // namespace tarnwick
