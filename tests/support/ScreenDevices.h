#pragma once
#include <memory>

namespace tarnwick
{

/// Plugs another mouse into the screen's server, moves it and pulls it out, all at once. Returns false if the server
/// cannot do that.
bool MoveAndUnplugMouse();

/// Switches to another of the layouts that `setxkbmap` has set, as players do with a key. The first one is 0.
void SwitchLayout(unsigned index);

/// Asks the screen's server about a monitor that is turned off. This is an error, which ends most programs. Returns
/// false if the library for such questions is missing.
bool AskForMonitorThatIsOff();

/// Moves the virtual screen's monitor to the right half of its desktop, as if there were another one on the left.
bool PutMonitorToTheRight();

/// Sets the screen to turn off after a second without input, and waits this long for it. Returns whether it has turned
/// off.
bool TurnsScreenOff(int seconds);

/// While the result exists, windows keep their place and size, whatever they ask for, as with a tiling window manager.
[[nodiscard]] std::shared_ptr<void> KeepWindowsAsTheyAre();

} // namespace tarnwick
