#pragma once

namespace tarnwick
{

class FirstPersonMover;

/// Permanently takes control of the player's robot. From then on it moves with its parent, and nothing can hurt it. For
/// scenes that end a run.
void StageRobot(FirstPersonMover& robot);

} // namespace tarnwick
