#include "combat/weapons/WeaponTypes.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/OwnedVolume.h"
#include "combat/weapons/WeaponManager.h"

namespace tarnwick
{

void AddWeaponTypes(Types& types) { types.Add<HeldWeapon, OwnedVolume, WeaponManager>(); }

} // namespace tarnwick
