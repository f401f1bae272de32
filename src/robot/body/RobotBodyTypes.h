#pragma once

namespace tarnwick
{

class Types;

void AddRobotBodyTypes(Types& types);

} // namespace tarnwick
