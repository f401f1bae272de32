#include "combat/weapons/WeaponTypes.h"
#include "combat/AutomatedLaserManager.h"
#include "combat/weapons/KickTriggerProbe.h"
#include "combat/weapons/SwordHitArea.h"
#include "combat/weapons/WeaponManager.h"
#include "combat/weapons/WeaponModel.h"

namespace tarnwick
{

void AddWeaponTypes(Types& types)
{
    types.Add<AutomatedLaserManager, WeaponModel, KickTriggerProbe, WeaponManager, BladeCutArea, SwordHitArea>();
}

} // namespace tarnwick
