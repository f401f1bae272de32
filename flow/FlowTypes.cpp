/*
 * Registers seven flow types in a single call. The list names each class as a template argument,
 * and its header is included above.
 */
#include "flow/FlowTypes.h"
#include "flow/CloneManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"

namespace tarnwick
{

void AddFlowTypes(Types& types)
{
    types.Add<CloneManager, EndlessModeManager, GameFlowManager, LevelManager, LevelSpecificWorldRoot, GameDataManager,
              MetagameProgressManager>();
}

} // namespace tarnwick
