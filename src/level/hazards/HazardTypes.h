#pragma once

namespace tarnwick
{

class Types;

void AddHazardTypes(Types& types);

} // namespace tarnwick
