#pragma once

// Trigger volumes receive every collider of a robot separately. These functions return what a collider belongs to.
namespace tarnwick
{

class Character;
class Collider;
class FirstPersonMover;

/// True if the collider does not count as the robot: a collider marked with IgnoreAsPlayerTrigger, or any collider of a
/// held weapon, which may reach several units farther than the robot.
bool IsPassedOver(const Collider& collider);

/// The robot that the collider belongs to. Null if the collider is ignored, or does not belong to a robot.
Character* RobotOf(const Collider& collider);
FirstPersonMover* HumanoidOf(const Collider& collider);

} // namespace tarnwick
