#pragma once
#include "flow/records/MetagameProgress.h"
#include "tests/support/game/pilot/Pilot.h"

// The story, as the pilot plays it. A chapter is a function of its own: it begins when the level stands, and is over as
// soon as the story has reached the next one, or the run is lost. Those that need a file for themselves are in
// PilotChapterN.cpp; the table in PilotStory.cpp lists all.
namespace tarnwick
{

/// The chapter of its orders, or all of them from the beginning.
void FlyStory(Pilot& pilot);

void FlyChapter3(Pilot& pilot);
void FlyChapter4(Pilot& pilot);
void FlyChapter5(Pilot& pilot);

/// Fights the nearest enemy who is awake, at most so far away, and within reach: neither behind a wall nor on a roof.
/// False for none, and when that has led to nothing for too long.
bool FightHunter(Pilot& pilot, const FirstPersonMover& robot, float near, bool alsoBeyondReach = false);
/// One frame of striking at a thing, nearer and nearer: what one leans on cannot be hit. It must stand near that.
void BreakThing(Pilot& pilot, const FirstPersonMover& robot, const Vector3& thing);

// What follows the last fight of the first two chapters, to the beginning of the next.
void LeaveThroughGarbageGate(Pilot& pilot);
void LetGarbageRobotsCarryOff(Pilot& pilot);

/// Files of a player, which the story goes on from.
inline constexpr const char* SavedStory[] = {"MetagameData.json", "StoryModeData.json"};

/// Leaves the save of a player who has just come to the chapter of its orders, or to the level that they name. Before
/// the game's scene is loaded.
void SaveStoryToGoOnWith(App& game, const PilotOrders& orders);

/// Where a chapter begins; what follows the last one ends the story.
MetagameProgress BeginOfChapter(int chapter);
bool HasStoryReached(MetagameProgress progress);

} // namespace tarnwick
