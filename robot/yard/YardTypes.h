#pragma once

namespace tarnwick
{

class Types;

void AddYardTypes(Types& types);

} // namespace tarnwick
