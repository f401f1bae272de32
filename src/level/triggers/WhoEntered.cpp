/*
 * Finds the robot behind a collider and filters out colliders that do not count. RobotOf does the
 * lookup and applies IsPassedOver, and HumanoidOf narrows its result.
 */
#include "level/triggers/WhoEntered.h"
#include "combat/weapons/WeaponModel.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "level/triggers/IgnoreAsPlayerTrigger.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

bool IsPassedOver(const Collider& collider)
{
    return CacheManager::GetIgnoreAsPlayerTrigger(collider.Self()) || collider.FindAbove<WeaponModel>();
}

Character* RobotOf(const Collider& collider)
{
    Character* robot = CacheManager::GetCharacter(collider.Self());
    // The collider's own object is tried first; the object of its rigid body is the fallback.
    if (const RigidBody* body = collider.Body(); body && !robot)
        robot = CacheManager::GetCharacter(body->Self());
    return robot && !IsPassedOver(collider) ? robot : nullptr;
}

FirstPersonMover* HumanoidOf(const Collider& collider)
{
    Character* robot = RobotOf(collider);
    // Also null for a robot that is not a FirstPersonMover.
    return robot ? robot->As<FirstPersonMover>() : nullptr;
}

} // namespace tarnwick
