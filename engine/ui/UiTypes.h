#pragma once
#include "engine/describe/Types.h"

namespace tarnwick
{

/// Rectangles, what is drawn on them, layouts and controls.
void AddUiTypes(Types& types);

} // namespace tarnwick
