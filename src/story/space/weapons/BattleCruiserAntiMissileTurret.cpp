#include "story/space/weapons/BattleCruiserAntiMissileTurret.h"
#include "combat/ProjectileManager.h"
#include "core/audio/AudioLibrary.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/weapons/BattleCruiserMissile.h"

namespace tarnwick
{

void BattleCruiserAntiMissileTurret::Describe(TypeOf<BattleCruiserAntiMissileTurret>& type)
{
    type.Base<BattleCruiserProjectileWeapon>();
    type.Field("TargetingRange", &BattleCruiserAntiMissileTurret::TargetingRange);
}

bool BattleCruiserAntiMissileTurret::CanFireWeapon() const
{
    return _targetMissile && BattleCruiserProjectileWeapon::CanFireWeapon();
}

void BattleCruiserAntiMissileTurret::updateTargeting()
{
    if (!_targetMissile || !_targetMissile->HasBeenLaunched())
        _targetMissile = SpaceCombatManager::Instance()->GetActiveMissileClosestTo(Position(), !_owner->IsPlayerTeam,
                                                                                   TargetingRange);
    const float distance = _targetMissile ? Distance(_targetMissile->Position(), Position()) : 0;
    if (distance > TargetingRange)
        _targetMissile = nullptr;
    if (_targetMissile)
        Self().LookAt(_targetMissile->Position() +
                      _targetMissile->GetVelocity() *
                          (distance / ProjectileManager::Instance()->GetAntiMissileprojectileVelocity()));
    else if (_isFiringWeapon)
        StopFiringWeapon();
}

void BattleCruiserAntiMissileTurret::createProjectile()
{
    if (_targetMissile)
        ProjectileManager::Instance()->CreateAntiMissileProjectile(Position(), Forward(), *_owner, *_targetMissile);
}

const AudioClipDefinition* BattleCruiserAntiMissileTurret::GetLoopingFireClip() const
{
    return &AudioLibrary::Instance()->BattleCruiserGatlingFireLoop;
}

} // namespace tarnwick
