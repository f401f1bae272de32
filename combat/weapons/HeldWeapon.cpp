#include "combat/weapons/HeldWeapon.h"

namespace tarnwick
{

void HeldWeapon::Describe(TypeOf<HeldWeapon>& type)
{
    type.Field("WeaponType", &HeldWeapon::WeaponType);
    type.Field("ShowAdditionalType", &HeldWeapon::ShowAdditionalType);
}

void HeldWeapon::DropWeapon()
{
    _isWeaponDropped = true;
    Self().SetActive(false);
}

} // namespace tarnwick
