#include "level/hazards/HazardTypes.h"
#include "level/hazards/FloorSpikeManager.h"
#include "level/hazards/LavaFloor.h"
#include "level/hazards/MovingPlatform.h"
#include "level/hazards/MovingPlatformStateHolder.h"
#include "level/hazards/PlatformCarriers.h"

namespace tarnwick
{

void AddHazardTypes(Types& types)
{
    types.Add<FloorSpikeManager, LavaFloor>();
    types.Add<MovingPlatform, MovingPlatformStateHolder, MovingPlatformCharacterPusher, PlatformMoveArea>();
}

} // namespace tarnwick
