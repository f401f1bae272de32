#pragma once

namespace tarnwick
{

class Types;

/// Registers placed objects, sections and light, and the editor types that they depend on.
void AddLevelTypes(Types& types);

} // namespace tarnwick
