#pragma once
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"

namespace tarnwick
{

inline void AddNavigationTypes(Types& types) { types.Add<NavigationLink, NavigationMesh>(); }

} // namespace tarnwick
