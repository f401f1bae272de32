#pragma once

namespace tarnwick
{

class Types;

void AddBlockTypes(Types& types);

} // namespace tarnwick
