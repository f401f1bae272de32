#include "level/triggers/TriggerTypes.h"
#include "level/triggers/EnableAITrigger.h"
#include "level/triggers/IgnoreAsPlayerTrigger.h"
#include "level/triggers/SmallReceivers.h"

namespace tarnwick
{

void AddTriggerTypes(Types& types)
{
    types.Add<EnableAITrigger, IgnoreAsPlayerTrigger, KillAllRobots, LevelEditorPlayMusic, LevelEditorScreenShaker,
              TriggeredSpeechSequence>();
}

} // namespace tarnwick
