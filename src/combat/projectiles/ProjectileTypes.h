#pragma once

namespace tarnwick
{

class Types;

void AddProjectileTypes(Types& types);

} // namespace tarnwick
