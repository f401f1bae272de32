#pragma once
#include "combat/projectiles/BulletProjectile.h"

namespace tarnwick
{

class BattleCruiserMissile;

/// A bullet that drains shields.
class BattleCruiserBulletProjectile : public BulletProjectile
{
public:
    /// A full shield has a power of 1.
    float BattleCruiserShieldDamage = 0;

    static void Describe(TypeOf<BattleCruiserBulletProjectile>& type);
    void OnTriggerEnter(Collider& other) override;

protected:
    void onDamagedBodyPart() override;
};

/// The bullet of an anti-missile turret. Detonates its target missile when it comes near it.
class AntiMissileBattleCruiserProjectile : public BattleCruiserBulletProjectile
{
public:
    float DetonateMissileAtDistance = 0;

    static void Describe(TypeOf<AntiMissileBattleCruiserProjectile>& type);
    void SetTarget(BattleCruiserMissile& missile);

protected:
    void fly() override;

private:
    Ref<BattleCruiserMissile> _targetMissile;
};

} // namespace tarnwick
