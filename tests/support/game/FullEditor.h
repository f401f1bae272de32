#pragma once
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/app/TestApp.h"

namespace tarnwick
{

/// Opens the level editor from the title screen, and places this many blocks, crates and columns in rows.
LevelEditorObjectPlacementManager::Objects OpenFullEditor(TestApp& game, int count, int inARow, float apart);

} // namespace tarnwick
