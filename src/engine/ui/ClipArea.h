#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Everything below its object is drawn only inside its rectangle, and the pointer finds it only there.
class ClipArea final : public Component
{
public:
    static void Describe(TypeOf<ClipArea>&) {}
};

} // namespace tarnwick
