#pragma once

namespace tarnwick
{

class FirstPersonMover;

/// Takes the player's robot out of his hands, for good: from now on it goes where its parent goes, and nothing hurts
/// it. For scenes that end a run.
void StageRobot(FirstPersonMover& robot);

} // namespace tarnwick
