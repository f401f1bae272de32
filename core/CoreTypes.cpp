#include "core/CoreTypes.h"
#include "core/foundation/BehaviourManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/StaticRoutineRunner.h"
#include "core/foundation/TemplateInstantiator.h"
#include "core/persistence/DataRepository.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "core/util/PooledTemplateReference.h"

namespace tarnwick
{

void AddCoreTypes(Types& types)
{
    types.Add<BehaviourManager, DelegateScheduler, ErrorManager, ExperimentalBranchManager, GameVersionManager,
              GlobalEventManager, SceneTransitionManager, StaticRoutineRunner, TemplateInstantiator>();
    types.Add<DataRepository>();
    types.Add<DestroyPooledAfterWait, PooledObject, PooledTemplateReference>();
}

} // namespace tarnwick
