#pragma once
#include "engine/app/Engine.h"

namespace tarnwick
{

/// Adds all types and systems of the game to an App that has the engine.
void AddGame(App& app);

} // namespace tarnwick
