#include "flow/FlowTypes.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelSpecificWorldRoot.h"

namespace tarnwick
{

void AddFlowTypes(Types& types) { types.Add<GameFlowManager, LevelSpecificWorldRoot>(); }

} // namespace tarnwick
