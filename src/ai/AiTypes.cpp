#include "ai/AiTypes.h"
#include "ai/AICutsceneFollowController.h"
#include "ai/AIManager.h"
#include "ai/AISwordsmanController.h"
#include "ai/BombDropper.h"
#include "ai/CharacterTracker.h"
#include "ai/ClearAllyTargetOnCollide.h"
#include "ai/EnemyFactory.h"
#include "ai/EscortSlotTracker.h"
#include "ai/HumanFactsManager.h"
#include "ai/HumanFactsUI.h"
#include "ai/LevelEnemySpawner.h"
#include "ai/PlayerAllyManager.h"
#include "ai/WeaponAITuningManager.h"
#include "ai/behaviours/AIComposableBehaviourController.h"
#include "ai/behaviours/AttackAIBehaviour.h"
#include "ai/behaviours/MovementBehaviours.h"
#include "ai/paths/AIPathfindingLink.h"
#include "ai/paths/PathfindingManager.h"
#include "ai/walkers/AIMortarWalkerController.h"
#include "ai/walkers/AISummonWalker.h"

namespace tarnwick
{

void AddAiTypes(Types& types)
{
    types.Add<AIManager, CharacterTracker, EnemyFactory, HumanFactsManager, PathfindingManager, PlayerAllyManager,
              WeaponAITuningManager>();
    types.Add<AICutsceneFollowController, AISwordsmanController, AIComposableBehaviourController,
              AIMortarWalkerController, AISummonWalker>();
    types.Add<AttackAIBehaviour, UseAbilityAIBehaviour, JumpOccasionallyBehaviour, AssignClosestAllyToFollowBehaviour,
              CircleAroundAllyBehaviour, StepAsideAfterBounceBehaviour>();
    types.Add<AIPathfindingLink, BombDropper, ClearAllyTargetOnCollide, EscortSlotTracker, HumanFactsUI,
              LevelEnemySpawner>();
}

} // namespace tarnwick
