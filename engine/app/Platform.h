#pragma once

/// What the program was built for, and what the machine around it can do.
namespace tarnwick::Platform
{

/// Built without optimisation, or to find faults.
bool IsDebugBuild();
bool IsPhone();
/// Some network is connected. Whether anybody answers there, only trying tells.
bool IsNetworkReachable();

} // namespace tarnwick::Platform
