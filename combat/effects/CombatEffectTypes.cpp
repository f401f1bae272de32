#include "combat/effects/CombatEffectTypes.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/FireSoundManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"

namespace tarnwick
{

void AddCombatEffectTypes(Types& types)
{
    types.Add<AttackManager, FireManager, FireSoundManager, GlobalFireParticleSystem>();
}

} // namespace tarnwick
