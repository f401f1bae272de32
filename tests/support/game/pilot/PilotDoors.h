#pragma once
#include "tests/support/game/pilot/PilotModes.h"

// The ways from the title screen into a match, and back.
namespace tarnwick
{

/// Opens the menu of an online mode by the name on its card.
void OpenMenuOfMode(Pilot& pilot, const char* card);

/// Joins a private match from that menu. The host creates it with `create`, and leaves its code for the others. If a
/// flight has several matches, each needs its own name.
void JoinFriends(Pilot& pilot, const std::string& match, const std::function<void()>& create);

/// Presses a button that is on the screen.
void LeaveForTitleScreen(Pilot& pilot, const char* button);

} // namespace tarnwick
