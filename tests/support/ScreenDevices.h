#pragma once

namespace tarnwick
{

/// Plugs another mouse into the screen's server, moves it and pulls it out, all at once. Returns false if the server
/// cannot do that.
bool MoveAndUnplugMouse();

/// Switches to another of the layouts that `setxkbmap` has set, as players do with a key. The first one is 0.
void SwitchLayout(unsigned index);

} // namespace tarnwick
