#pragma once

namespace tarnwick
{

class Types;

void AddShipTypes(Types& types);

} // namespace tarnwick
