#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Registers rectangles, graphics, layouts and controls.
void AddUiTypes(Types& types);
/// Registers the loaders for fonts and sprites.
void AddUiLoaders(App& app);

} // namespace tarnwick
