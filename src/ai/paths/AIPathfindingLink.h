#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A placed object that connects two places for robots where there is no floor in between. It configures the
/// NavigationLink on the same object. Its markers are visible only in the editor.
class AIPathfindingLink : public Component
{
public:
    /// The end of the connection, in local coordinates.
    float EndX = 0, EndY = 0, EndZ = 0;
    bool OneWay = false;
    /// The child object that marks the end.
    Ref<Object> EndNode;

    static void Describe(TypeOf<AIPathfindingLink>& type);

    void OnStarted() override;
    void OnFrame() override;
};

} // namespace tarnwick
