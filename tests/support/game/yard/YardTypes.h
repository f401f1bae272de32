#pragma once

namespace tarnwick
{

class App;

/// Adds the game, and the additional types that the scenes in tests/data need.
void AddGameAndYard(App& app);

} // namespace tarnwick
