#pragma once
#include "tests/support/game/pilot/Pilot.h"

// What the pilot has been taught. Each begins at the title screen; a new one is a function here, and a line in the
// table of tests/pilot/Main.cpp.
namespace tarnwick
{

/// Where rounds are fought, and the rooms below.
inline const Bounds ArenaRegion{{-66, -8, -66}, {66, 60, 66}}, RoomsRegion{{-40, -60, -108}, {40, -16, -42}};

/// An endless run.
void FlyEndless(Pilot& pilot);

/// A challenge, until it is won or lost.
void FlyChallenge(Pilot& pilot);

/// A match with whoever else comes, of the server "host:port" that its orders name, which lets in everybody, or found
/// by the backend at their "http://host:port": until somebody has won, or for as many minutes as there are levels in
/// its orders. With friends there is a second one.
void FlyDuel(Pilot& pilot);
void FlyLastBotStanding(Pilot& pilot);

/// With friends: an endless run, in which it gives up after so many levels, and then a challenge.
void FlyCoop(Pilot& pilot);

/// From the open editor and back into it: puts levels of the player together to a challenge with upgrades and rules of
/// its own, and wins that.
void MakeAndWinChallenge(Pilot& pilot);

/// An endless run before viewers who send robots, buy clones and bet, by a chat server on this machine. Once it has won
/// enough levels it lets itself be beaten, so that the bets are paid.
void FlyTwitch(Pilot& pilot);

/// Its player has been through the story, and so is sold every weapon. Before the game's scene is loaded.
void SaveFinishedStory(App& game);

/// Leaves a saved run for it that stands at the tier and arena of its orders. Before the game's scene is loaded.
void SaveRunToGoOnWith(App& game, const PilotOrders& orders);

/// On the screen of the two humans in their hideout, which stays open.
void SpendSkillPoints(Pilot& pilot);

/// For all modes that lead through the lift: up, a fight, down, upgrades, and again, until it has won so many levels,
/// or a challenge, or the run is lost, or the way on is another one than the lift.
void FlyArenaRounds(Pilot& pilot, int levels);

/// Rides up again, and walks into its enemies without a blow, until the run is over.
void LoseArenaRun(Pilot& pilot);

} // namespace tarnwick
