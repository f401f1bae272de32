#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a place in a level to which a robot can leap after dropping its bombs. Visible only in the editor.
class FleetOverseerJumpPoint : public Component
{
public:
    static void Describe(TypeOf<FleetOverseerJumpPoint>&) {}
    void OnStarted() override;
};

} // namespace tarnwick
