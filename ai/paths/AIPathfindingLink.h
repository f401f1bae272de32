#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A placed object that shows robots a way where no floor leads: it sets up the NavigationLink beside it. Its markers
/// are seen in the editor only.
class AIPathfindingLink : public Component
{
public:
    /// Where the way ends, as its object sees it.
    float EndX = 0, EndY = 0, EndZ = 0;
    bool OneWay = false;
    /// The child that marks that end.
    Ref<Object> EndNode;

    static void Describe(TypeOf<AIPathfindingLink>& type);

    void OnStarted() override;
    void OnFrame() override;
};

} // namespace tarnwick
