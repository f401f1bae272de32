#pragma once

namespace tarnwick
{

class Types;

/// Registers everything that flies and fights in space.
void AddSpaceTypes(Types& types);

} // namespace tarnwick
