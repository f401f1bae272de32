#pragma once

namespace tarnwick
{

class Types;

/// Adds all components and records of core/ that data files name.
void AddCoreTypes(Types& types);

} // namespace tarnwick
