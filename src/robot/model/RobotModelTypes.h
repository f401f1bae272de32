#pragma once

namespace tarnwick
{

class Types;

void AddRobotModelTypes(Types& types);

} // namespace tarnwick
