#pragma once

namespace tarnwick
{

class Types;

void AddOnlineTypes(Types& types);

} // namespace tarnwick
