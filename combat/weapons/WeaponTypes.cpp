#include "combat/weapons/WeaponTypes.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/OwnedVolume.h"
#include "combat/weapons/SwordHitArea.h"
#include "combat/weapons/WeaponManager.h"
#include "combat/weapons/WeaponModel.h"

namespace tarnwick
{

void AddWeaponTypes(Types& types)
{
    types.Add<HeldWeapon, WeaponModel, OwnedVolume, WeaponManager, BladeCutArea, SwordHitArea>();
}

} // namespace tarnwick
