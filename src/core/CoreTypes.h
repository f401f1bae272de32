#pragma once

namespace tarnwick
{

class Types;

/// Registers all components and records of core/ that data files can name.
void AddCoreTypes(Types& types);

} // namespace tarnwick
