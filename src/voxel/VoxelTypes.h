#pragma once

namespace tarnwick
{

class App;

/// Registers the types of this folder, and how stored voxels are read.
void AddVoxels(App& app);

} // namespace tarnwick
