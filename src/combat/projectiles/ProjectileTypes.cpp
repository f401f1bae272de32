#include "combat/projectiles/ProjectileTypes.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/projectiles/BulletProjectile.h"
#include "combat/projectiles/GrenadeKinds.h"
#include "combat/projectiles/GrenadeWeaponModel.h"
#include "combat/projectiles/MortarProjectile.h"
#include "combat/projectiles/ProjectileEnvironmentCollider.h"

namespace tarnwick
{

void AddProjectileTypes(Types& types)
{
    types.Add<ProjectileManager, ArrowProjectile, BulletProjectile, ProjectileEnvironmentCollider>();
    types.Add<GrenadeWeaponModel, MortarProjectile, ArrowGrenade, FireGrenade, ShockwaveGrenade, StunGrenade>();
    types.Add<MagnetGrenade, SpawnAllyGrenade, TeleportGrenade, HackingGrenade>();
}

} // namespace tarnwick
