#pragma once

// Trigger volumes hear of every collider of a robot by itself. These tell them what it stands for.
namespace tarnwick
{

class Character;
class Collider;
class FirstPersonMover;

/// Whether it stands for nobody: a collider marked with IgnoreAsPlayerTrigger, or any of a weapon in somebody's hands,
/// which may reach some units farther than he does.
bool IsPassedOver(const Collider& collider);

/// Who has come; none for what is passed over, and for what is no robot's.
Character* RobotOf(const Collider& collider);
FirstPersonMover* HumanoidOf(const Collider& collider);

} // namespace tarnwick
