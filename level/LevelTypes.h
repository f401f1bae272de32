#pragma once

namespace tarnwick
{

class Types;

/// Placed objects, sections and light, and the parts of the editor that they lean on.
void AddLevelTypes(Types& types);

} // namespace tarnwick
