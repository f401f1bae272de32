/*
 * Adds the player ally manager, and then five more types of this folder, to the type table it is
 * given.
 */
#include "ai/AiTypes.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "ai/EscortSlotTracker.h"
#include "ai/HumanFactsManager.h"
#include "ai/PlayerAllyManager.h"

namespace tarnwick
{

void AddAiTypes(Types& types)
{
    types.Add<PlayerAllyManager>();
    types.Add<AIManager, CharacterTracker, EnemyFactory, EscortSlotTracker, HumanFactsManager>();
}

} // namespace tarnwick
