#include "level/hazards/HazardTypes.h"
#include "level/hazards/FloorSpikeManager.h"
#include "level/hazards/LavaFloor.h"
#include "level/hazards/MovingPlatform.h"

namespace tarnwick
{

void AddHazardTypes(Types& types) { types.Add<FloorSpikeManager, LavaFloor, MovingPlatform>(); }

} // namespace tarnwick
