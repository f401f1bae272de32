#pragma once

namespace tarnwick
{

class App;

/// Adds all panels and widgets of ui/ that data files name, and the reading of themes.
void AddGameUi(App& app);

} // namespace tarnwick
