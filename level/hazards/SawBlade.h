#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Travels back and forth through the floor.
class SawBlade : public Component
{
public:
    void StopWhenReturnedToStart() { NotYet(); }
};

} // namespace tarnwick
