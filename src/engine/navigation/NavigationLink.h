#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// A way from its object to another one that the ground alone does not offer: down a ledge, or over a gap. A scan
/// includes the link if it is active and enabled when the scan begins. Both ends must be on walkable ground, at most
/// NavigationMesh::TileSize apart.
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
