#include "combat/projectiles/MortarProjectile.h"
#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "core/audio/AudioManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void MortarProjectile::Describe(TypeOf<MortarProjectile>& type)
{
    type.Base<Grenade>();
    type.Field("NumShrapnelsToCreate", &MortarProjectile::NumShrapnelsToCreate);
    type.Field("KnockbackRange", &MortarProjectile::KnockbackRange);
}

void MortarProjectile::CreateDetonationEffect()
{
    const Vector3 here = Position();
    ProjectileManager& projectiles = *ProjectileManager::Instance();
    projectiles.CreateMortarExplodeVFX(here);
    AudioManager::Instance()->PlayAt("MortarExplosion", here);
    for (int i = 0; i < NumShrapnelsToCreate; ++i)
    {
        const float x = Chance().Float(-1, 1);
        const float y = Chance().Float(0.05f, 0.3f);
        const float z = Chance().Float(-1, 1);
        const Vector3 way(x, y, z);
        // Not from its middle. If the bomb lies at a wall, the rear end of each piece would touch the wall there, which
        // would end its flight.
        projectiles.CreateMortarShrapnel(here + way.Flat().Unit() * Radius, way, GetOwner());
    }
    for (FirstPersonMover* robot :
         CharacterTracker::Instance()->GetLivingUprightNonRiderCharactersAround(here, KnockbackRange))
        robot->SendFalling((robot->Position() - here).Unit(), 1, 1, 0.5f, nullptr);
}

} // namespace tarnwick
