#pragma once

namespace tarnwick
{

class Types;

void AddTriggerTypes(Types& types);

} // namespace tarnwick
