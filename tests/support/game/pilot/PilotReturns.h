#pragma once
#include "tests/support/game/pilot/Pilot.h"

namespace tarnwick
{

/// Plays a chapter that has checkpoints of its own. In every frame there must be one at which the player would go on.
/// With orders to return it dies and quits at each of them, and again somewhere on the way to the next, and each time
/// must go on where it has been last. With a folder for saves it leaves there what the game has saved at each.
void FlyFromCheckpointToCheckpoint(Pilot& pilot, void (*chapter)(Pilot&));

} // namespace tarnwick
