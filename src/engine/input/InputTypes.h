#pragma once

namespace tarnwick
{

class Types;
void AddInputTypes(Types& types);

} // namespace tarnwick
