#pragma once
#include "tests/support/game/pilot/PilotModes.h"

// The ways from the title screen into a match, and back.
namespace tarnwick
{

/// Opens the menu of an online mode, by the name on its card.
void OpenMenuOfMode(Pilot& pilot, const char* card);

/// From that menu into a private match. The host makes it by `create`, and leaves its code to the others. Several
/// matches of a flight have several names.
void JoinFriends(Pilot& pilot, const std::string& match, const std::function<void()>& create);

/// By a button that is there.
void LeaveForTitleScreen(Pilot& pilot, const char* button);

} // namespace tarnwick
