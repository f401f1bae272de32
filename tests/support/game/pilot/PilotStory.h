#pragma once
#include "flow/records/MetagameProgress.h"
#include "tests/support/game/pilot/Pilot.h"

// The story, as the pilot plays it. Each chapter is a function. It starts once the level has been loaded, and ends when
// the story has reached the next chapter or the run is lost. Long chapters have their own file, PilotChapterN.cpp. The
// table in PilotStory.cpp lists all of them.
namespace tarnwick
{

/// Plays the chapter in its orders, or all of them from the beginning.
void FlyStory(Pilot& pilot);
/// Starts the chapter in its orders from the title screen. Ends with the click that loads the level.
void StartChapter(Pilot& pilot);

void FlyChapter3(Pilot& pilot);
void FlyChapter4(Pilot& pilot);
void FlyChapter5(Pilot& pilot);

/// Fights the nearest enemy that is awake, within this distance, and reachable: not behind a wall or on a roof. Returns
/// false if there is none, or if fighting has led to nothing for too long.
bool FightHunter(Pilot& pilot, const FirstPersonMover& robot, float near, bool alsoBeyondReach = false);
/// Strikes at a thing for one frame. The distance varies between strokes, because a thing cannot be hit from too close.
/// The robot must already be near it.
void BreakThing(Pilot& pilot, const FirstPersonMover& robot, const Vector3& thing);

// What follows the last fight of the first two chapters, up to the beginning of the next one.
void LeaveThroughGarbageGate(Pilot& pilot);
void LetGarbageRobotsCarryOff(Pilot& pilot);

/// The files of a player's save that the story continues from.
inline constexpr const char* SavedStory[] = {"MetagameData.json", "StoryModeData.json"};

/// Writes the save of a player who has just reached the chapter in its orders, or the level that they name. Call it
/// before the game's scene is loaded.
void SaveStoryToGoOnWith(App& game, const PilotOrders& orders);

/// Returns the progress at which a chapter begins. The one after the last chapter is the end of the story.
MetagameProgress BeginOfChapter(int chapter);
bool HasStoryReached(MetagameProgress progress);

} // namespace tarnwick
