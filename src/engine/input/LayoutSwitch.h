#pragma once
#include <memory>

struct SDL_Window;

namespace tarnwick
{

/// Tells SDL when the player switches between several layouts of one keyboard, such as American and French. SDL only
/// notices when the list of layouts changes.
class LayoutSwitch
{
public:
    LayoutSwitch();
    ~LayoutSwitch();

    /// Called once per frame. Returns true if the layout has been switched; SDL then reports a new one in the next
    /// frame. A switch waits until no key with a letter is held, so that nobody stops walking.
    bool Follow(SDL_Window* window);

private:
    struct Listener;
    std::unique_ptr<Listener> _listener;
};

} // namespace tarnwick
