#pragma once

namespace tarnwick
{

class App;

/// Adds the types of all panels and widgets in ui/ that data files refer to, and the reading of themes.
void AddGameUi(App& app);

} // namespace tarnwick
