#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a place of a level to which a robot may leap once it has dropped its bombs. Only the editor shows it.
class FleetOverseerJumpPoint : public Component
{
public:
    static void Describe(TypeOf<FleetOverseerJumpPoint>&) {}
    void OnStarted() override;
};

} // namespace tarnwick
