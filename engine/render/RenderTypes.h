#pragma once

namespace tarnwick
{

class App;
class Types;

void AddRenderTypes(Types& types);
/// How pictures, materials and meshes are read from files.
void AddRenderLoaders(App& app);

} // namespace tarnwick
