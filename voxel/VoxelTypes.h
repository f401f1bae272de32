#pragma once

namespace tarnwick
{

class App;

/// Adds the types of this folder and says how stored voxels are read.
void AddVoxels(App& app);

} // namespace tarnwick
