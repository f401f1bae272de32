#include "combat/effects/CombatEffectTypes.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/FireSoundManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/effects/SwordLineRenderManager.h"

namespace tarnwick
{

void AddCombatEffectTypes(Types& types)
{
    types.Add<ProjectileManager, AutomatedLaserBlastSource>();
    types.Add<AttackManager, FireManager, FireSoundManager, GlobalFireParticleSystem, SwordLineRenderer,
              SwordLineRenderManager>();
}

} // namespace tarnwick
