#pragma once

namespace tarnwick
{

class Types;

/// Adds all panels and widgets of ui/ that data files name.
void AddGameUiTypes(Types& types);

} // namespace tarnwick
