#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// On a robot or its model: the armour pieces made for it, which take precedence over the standard ones.
class ArmorOverride : public Component
{
public:
    std::vector<Ref<Object>> ArmorPieces;

    static void Describe(TypeOf<ArmorOverride>& type) { type.Field("ArmorPieces", &ArmorOverride::ArmorPieces); }
};

} // namespace tarnwick
