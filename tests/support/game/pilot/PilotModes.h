#pragma once
#include "tests/support/game/pilot/Pilot.h"

// The modes that the pilot can play. Each starts at the title screen. To add one, write a function here and add a line
// to the table in tests/pilot/Main.cpp.
namespace tarnwick
{

/// The area where rounds are fought, and the rooms below it.
inline const Bounds ArenaRegion{{-66, -8, -66}, {66, 60, 66}}, RoomsRegion{{-40, -60, -108}, {40, -16, -42}};

/// Plays an endless run.
void FlyEndless(Pilot& pilot);

/// Plays a challenge until it is won or lost.
void FlyChallenge(Pilot& pilot);

/// Plays a match with whoever else joins. Its orders name either a server "host:port" that lets in everybody, or a
/// backend "http://host:port" that finds the match. It ends when somebody has won. Friends play as many duels as the
/// orders have levels, two by default.
void FlyDuel(Pilot& pilot);
void FlyLastBotStanding(Pilot& pilot);

/// With friends: plays an endless run, gives up after the ordered number of levels, and then plays a challenge.
/// With a challenge in its orders, it plays only that.
void FlyCoop(Pilot& pilot);

/// Starts and ends in the open editor. Makes a challenge of the player's levels, with its own upgrades and rules, and
/// wins it.
void MakeAndWinChallenge(Pilot& pilot);

/// Opens the menus of the title screen and of a game, except those of online modes, which need a backend.
void FlyMenus(Pilot& pilot);

/// Plays an endless run for viewers who send robots, buy clones and place bets, through a chat server on this machine.
/// After winning enough levels it lets itself be beaten, so that the bets are paid out.
void FlyTwitch(Pilot& pilot);

/// Saves a finished story, which makes every weapon available to the player. Call it before the game's scene is loaded.
void SaveFinishedStory(App& game);

/// Saves a run at the tier and arena in its orders, to continue from. Call it before the game's scene is loaded.
void SaveRunToGoOnWith(App& game, const PilotOrders& orders);

/// Spends all points on the upgrade screen, and leaves it open.
void SpendSkillPoints(Pilot& pilot);

/// For all modes that use the lift: up, a fight, down, upgrades, and again. Ends when it has won this many levels or a
/// challenge, when the run is lost, or when the way on is not the lift.
void FlyArenaRounds(Pilot& pilot, int levels);

/// Keeps riding up and walking into its enemies without striking, until the run is over.
void LoseArenaRun(Pilot& pilot);

} // namespace tarnwick
