#pragma once

namespace tarnwick
{

class App;

/// Registers the types of this folder and of robot/walkers, and their systems.
void AddRobotCharacter(App& app);

} // namespace tarnwick
