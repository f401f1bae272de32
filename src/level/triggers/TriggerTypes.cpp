/*
 * Registers the concrete trigger, zone and receiver classes with the given type registry. Shared
 * bases such as ZoneReceiver and SimpleTriggerReceiver are not listed, because only their
 * subclasses are added.
 */
#include "level/triggers/TriggerTypes.h"
#include "level/triggers/ConditionZones.h"
#include "level/triggers/CrossSceneTriggers.h"
#include "level/triggers/EnableAITrigger.h"
#include "level/triggers/IgnoreAsPlayerTrigger.h"
#include "level/triggers/LevelEditorUseButtonTrigger.h"
#include "level/triggers/LevelLoaderFinishedTrigger.h"
#include "level/triggers/LogicZones.h"
#include "level/triggers/SmallReceivers.h"

namespace tarnwick
{

void AddTriggerTypes(Types& types)
{
    // The classes are template arguments, so a new one needs its header included above as well as
    // a place in a list.
    types.Add<EnableAITrigger, IgnoreAsPlayerTrigger, KillAllRobots, LevelEditorPlayMusic, LevelEditorScreenShaker,
              TriggeredSpeechSequence>();
    types.Add<LevelEditorUseButtonTrigger, NobodyInsideTrigger, LevelLoadedTrigger, LevelLoaderFinishedTrigger,
              DestroyAsteroidsTrigger, DestroyDestructibleBlocksTrigger, StoryDifficultyTrigger, StoryTutorialTrigger,
              AnimatedTrigger>();
    types.Add<AndTrigger, OrTrigger, TriggerDelay, RandomDelayTrigger>();
    types.Add<CrossSceneTriggerDispatcher, CrossSceneTriggerReceiver, CrossSceneIntantiator>();
}

} // namespace tarnwick
