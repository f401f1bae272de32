#pragma once

namespace tarnwick
{

class Types;

void AddModeTypes(Types& types);

} // namespace tarnwick
