#pragma once
#include "tools/levels/Layout.h"

namespace tarnwick
{

/// Returns the level that a recipe describes; docs/levels.md explains the format. `name` is the level's name in level
/// lists. It also makes the ids of its zones and sections unique. Throws DataError with file and line.
LevelEditorLevelData BakeLevel(std::string_view recipe, const std::string& name, const RecipeLibrary& library);

} // namespace tarnwick
