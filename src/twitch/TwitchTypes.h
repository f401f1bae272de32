#pragma once

namespace tarnwick
{

class Types;

void AddTwitchTypes(Types& types);

} // namespace tarnwick
