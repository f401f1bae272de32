#pragma once

namespace tarnwick
{

class FirstPersonMover;

/// Ends whatever the robot is doing. From then on, it moves only with its parent. `ReleaseRobot` lets it move again.
void HoldRobot(FirstPersonMover& robot);
void ReleaseRobot(FirstPersonMover& robot);

/// Permanently takes control of the player's robot. From then on it moves with its parent, and nothing can hurt it. For
/// scenes that end a run.
void StageRobot(FirstPersonMover& robot);

} // namespace tarnwick
