#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Gives the body parts below it other materials than usual.
class OverrideBodyPartMaterials : public Component
{
public:
    void SwapMaterials() { NotYet(); }
};

} // namespace tarnwick
