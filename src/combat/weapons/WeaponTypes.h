#pragma once

namespace tarnwick
{

class Types;

void AddWeaponTypes(Types& types);

} // namespace tarnwick
