#pragma once

namespace tarnwick
{

class App;

/// The game, and what the scenes in tests/data need beside it.
void AddGameAndYard(App& app);

} // namespace tarnwick
