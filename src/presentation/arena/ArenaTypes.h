#pragma once

namespace tarnwick
{

class Types;

void AddArenaTypes(Types& types);

} // namespace tarnwick
