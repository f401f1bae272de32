#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// What lies below it is drawn, and found by the pointer, inside its rectangle only.
class ClipArea final : public Component
{
public:
    static void Describe(TypeOf<ClipArea>&) {}
};

} // namespace tarnwick
