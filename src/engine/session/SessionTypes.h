#pragma once

namespace tarnwick
{

class Types;
void AddSessionTypes(Types& types);

} // namespace tarnwick
