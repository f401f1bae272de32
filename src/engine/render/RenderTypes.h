#pragma once

namespace tarnwick
{

class App;
class Types;

void AddRenderTypes(Types& types);
/// Registers the loaders for pictures, materials and meshes.
void AddRenderLoaders(App& app);

} // namespace tarnwick
