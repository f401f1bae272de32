/*
 * Registers the component types of the combat effects, from jetpacks and lasers to fire and sword
 * displays, with the Types object it is given. The work is one function made of template calls, so
 * the set of registered types is fixed when this is compiled. A new effect component needs its
 * header included here and its class in one of the lists.
 */
#include "combat/effects/CombatEffectTypes.h"
#include "combat/AutomatedLaserBlast.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "combat/CharacterOverLavaChecker.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/DashVFX.h"
#include "combat/effects/ExplodeWhenCut.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/FireParticleScaledUpCompensator.h"
#include "combat/effects/FireSoundManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/effects/JetpackVFX.h"
#include "combat/effects/PlayerNoCatchOnFireArea.h"
#include "combat/effects/SwordCutVisualizationManager.h"
#include "combat/effects/SwordLineRenderManager.h"
#include "combat/effects/SwordSwingDisplay.h"

namespace tarnwick
{

void AddCombatEffectTypes(Types& types)
{
    types.Add<JetpackVFX>();
    types.Add<ExplodeWhenCut, AutomatedLaserBlast, AutomatedLaserBlastSource, CharacterOverLavaChecker>();
    types.Add<AttackManager, FireManager, FireSoundManager, GlobalFireParticleSystem, SwordLineRenderer,
              SwordLineRenderManager>();
    // How the types are spread over the four calls has no meaning for the effects themselves.
    types.Add<DashVFX, FireParticleScaledUpCompensator, PlayerNoCatchOnFireArea, SwordCutVisualizationManager,
              SwordSwingDisplay>();
}

} // namespace tarnwick
