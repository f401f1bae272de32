#pragma once
#include "engine/world/Routine.h"
#include <memory>

namespace tarnwick
{

struct LevelEditorLevelData;

/// Reads the templates that a level needs, over several frames. Building the level then takes much less time.
Routine ReadLevelTemplates(std::shared_ptr<const LevelEditorLevelData> level);

} // namespace tarnwick
