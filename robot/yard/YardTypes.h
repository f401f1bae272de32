#pragma once

namespace tarnwick
{

class App;

/// How the yard makes its second game like the first.
struct YardGame
{
    void (*AddTo)(App&) = nullptr;
};

void AddYard(App& app, YardGame game);

} // namespace tarnwick
