#include "robot/yard/YardTypes.h"
#include "robot/yard/DamageYard.h"
#include "robot/yard/YardPeer.h"

namespace tarnwick
{

void AddYardTypes(Types& types) { types.Add<DamageYard, YardDummy, YardPeer, YardWeapon>(); }

} // namespace tarnwick
