#pragma once
#include "tools/levels/Layout.h"

namespace tarnwick
{

/// The level that a recipe describes; docs/levels.md tells how they are written. `name` is what it is called in level
/// lists, and makes the ids of its zones and sections its own. Throws DataError with file and line.
LevelEditorLevelData BakeLevel(std::string_view recipe, const std::string& name, const RecipeLibrary& library);

} // namespace tarnwick
