#pragma once

namespace tarnwick
{

class Types;

/// What flies and fights in space.
void AddSpaceTypes(Types& types);

} // namespace tarnwick
