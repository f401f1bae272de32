#pragma once
#include "tests/support/game/pilot/Pilot.h"

namespace tarnwick
{

/// Plays a chapter that has checkpoints of its own. In every frame there must be a checkpoint from which the player
/// would continue. If its orders have `Returns`, it dies and quits at each checkpoint, and again somewhere on the way
/// to the next one. Each time the game must continue at the last checkpoint. If they name a folder for saves, it copies
/// the game's save at each checkpoint to it.
void FlyFromCheckpointToCheckpoint(Pilot& pilot, void (*chapter)(Pilot&));

} // namespace tarnwick
