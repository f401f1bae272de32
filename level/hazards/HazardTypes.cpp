#include "level/hazards/HazardTypes.h"
#include "level/hazards/MovingPlatform.h"

namespace tarnwick
{

void AddHazardTypes(Types& types) { types.Add<MovingPlatform>(); }

} // namespace tarnwick
