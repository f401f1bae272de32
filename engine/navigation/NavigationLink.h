#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// A way from its object to another one that no floor shows: down a ledge, over a gap. Scans that begin while it is
/// active and enabled take it in, if both ends lie on walkable ground and no more than NavigationMesh::TileSize apart.
class NavigationLink : public Component
{
public:
    Ref<Object> End;
    bool OneWay = false;

    static void Describe(TypeOf<NavigationLink>& type)
    {
        type.Field("End", &NavigationLink::End);
        type.Field("OneWay", &NavigationLink::OneWay);
    }
};

} // namespace tarnwick
