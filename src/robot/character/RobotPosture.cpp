#include "robot/character/RobotPosture.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void RobotPosture::Add(FirstPersonMover& robot) { _robots.emplace_back(robot); }

void RobotPosture::Remove(FirstPersonMover& robot) { std::erase(_robots, Ref<FirstPersonMover>(robot)); }

void RobotPosture::OnTickAnimators()
{
    World& world = App::Current().World;
    for (const Ref<FirstPersonMover>& robot : _robots)
        if (robot)
            world.Guard(*robot, "FollowLegs", [&] { robot->FollowLegs(); });
}

} // namespace tarnwick
