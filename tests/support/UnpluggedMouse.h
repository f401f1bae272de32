#pragma once

namespace tarnwick
{

/// Plugs another mouse into the screen's server, moves it and pulls it out, all at once. Returns false if the server
/// cannot do that.
bool MoveAndUnplugMouse();

} // namespace tarnwick
