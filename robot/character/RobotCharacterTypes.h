#pragma once

namespace tarnwick
{

class App;

/// Adds the types of this folder, and the system that keeps robots upright.
void AddRobotCharacter(App& app);

} // namespace tarnwick
