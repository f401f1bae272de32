#pragma once

namespace tarnwick
{

class Types;

void AddMatchTypes(Types& types);

} // namespace tarnwick
