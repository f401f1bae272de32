#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Rectangles, what is drawn on them, layouts and controls.
void AddUiTypes(Types& types);
/// Fonts and sprites.
void AddUiLoaders(App& app);

} // namespace tarnwick
