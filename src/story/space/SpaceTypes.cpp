/*
 * Adds the component types of space combat to the given registry in one call, in groups: the
 * running of a battle, bodies in space, ship weapons, projectiles and reticules.
 */
#include "story/space/SpaceTypes.h"
#include "story/space/Asteroid.h"
#include "story/space/Chapter5SpaceTutorialController.h"
#include "story/space/PlanetCollider.h"
#include "story/space/SpaceCombatManager.h"
#include "story/space/SpaceCombatStarter.h"
#include "story/space/SpaceGarbageCollider.h"
#include "story/space/weapons/BattleCruiserAntiMissileTurret.h"
#include "story/space/weapons/BattleCruiserBulletProjectile.h"
#include "story/space/weapons/BattleCruiserLaser.h"
#include "story/space/weapons/BattleCruiserMissile.h"
#include "story/space/weapons/BattleCruiserMissileLauncher.h"
#include "story/space/weapons/BattleCruiserProjectileWeapon.h"
#include "story/space/weapons/SpaceLaserReticule.h"

namespace tarnwick
{

void AddSpaceTypes(Types& types)
{
    types.Add<SpaceCombatManager, SpaceCombatStarter, SpaceCombatStopper, Chapter5SpaceTutorialController>();
    types.Add<Asteroid, PlanetCollider, PlanetRotate, SpaceGarbageCollider>();
    // BattleCruiserGatlingGun, BattleCruiserLaserAnimationCallbacks and BattleCruiserMissileWing
    // have no header of their own name above. They come in through one of the other includes, so
    // removing a header can break more than the type it is named after.
    types.Add<BattleCruiserLaser, BattleCruiserLaserAnimationCallbacks, BattleCruiserGatlingGun,
              BattleCruiserMissileLauncher, BattleCruiserMissileWing, BattleCruiserAntiMissileTurret>();
    types.Add<BattleCruiserMissile, BattleCruiserBulletProjectile, AntiMissileBattleCruiserProjectile>();
    types.Add<SpaceLaserReticule, BattleCruiserGatlingGunReticule>();
}

} // namespace tarnwick
