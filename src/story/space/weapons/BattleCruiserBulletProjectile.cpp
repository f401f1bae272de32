#include "story/space/weapons/BattleCruiserBulletProjectile.h"
#include "combat/effects/AttackManager.h"
#include "core/util/CacheManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/Collider.h"
#include "robot/character/Character.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/GlobalBattleCruiserParticleSystem.h"
#include "story/space/weapons/BattleCruiserMissile.h"

namespace tarnwick
{

void BattleCruiserBulletProjectile::Describe(TypeOf<BattleCruiserBulletProjectile>& type)
{
    type.Base<BulletProjectile>();
    type.Field("BattleCruiserShieldDamage", &BattleCruiserBulletProjectile::BattleCruiserShieldDamage);
}

void BattleCruiserBulletProjectile::OnTriggerEnter(Collider& other)
{
    if (!IsFlying())
        return;
    BattleCruiserShields* shields = other.Self().Layer() == PhysicsManager::GetBattleCruiserShieldLayer()
                                        ? CacheManager::GetBattleCruiserShields(other.Self())
                                        : nullptr;
    if (!shields || shields->GetOwner() == GetOwner() || !shields->HasShieldPower())
    {
        BulletProjectile::OnTriggerEnter(other);
        return;
    }
    shields->DealDamageToShield(BattleCruiserShieldDamage);
    shields->ShineAt(Position());
    GlobalBattleCruiserParticleSystem::Instance()->EmitSingle(Position(), Forward());
    GlobalBattleCruiserParticleSystem::Instance()->EmitSingle(Position(), -Forward());
    DestroyProjectile();
}

void BattleCruiserBulletProjectile::onDamagedBodyPart()
{
    AttackManager::Instance()->CreateBattleCruiserGatlingImpactVFX(Position());
}

void AntiMissileBattleCruiserProjectile::Describe(TypeOf<AntiMissileBattleCruiserProjectile>& type)
{
    type.Base<BattleCruiserBulletProjectile>();
    type.Field("DetonateMissileAtDistance", &AntiMissileBattleCruiserProjectile::DetonateMissileAtDistance);
}

void AntiMissileBattleCruiserProjectile::SetTarget(BattleCruiserMissile& missile) { _targetMissile = missile; }

void AntiMissileBattleCruiserProjectile::fly()
{
    BattleCruiserBulletProjectile::fly();
    if (!IsFlying() || !_targetMissile || !_targetMissile->HasBeenLaunched() ||
        Distance(_targetMissile->Position(), Position()) > DetonateMissileAtDistance)
        return;
    _targetMissile->DetonateFromWeaponContact();
    DestroyProjectile();
}

} // namespace tarnwick
