#pragma once

namespace tarnwick
{

class Types;

void AddMoverTypes(Types& types);

} // namespace tarnwick
