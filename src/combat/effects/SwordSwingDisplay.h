#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Holds the two parts of the sign for the player's swing: a sword in a ring. It does not move them.
class SwordSwingDisplay : public Component
{
public:
    Ref<Object> SwordIndicatorTransform, SwordRingTransform;

    static void Describe(TypeOf<SwordSwingDisplay>& type)
    {
        type.Field("SwordIndicatorTransform", &SwordSwingDisplay::SwordIndicatorTransform);
        type.Field("SwordRingTransform", &SwordSwingDisplay::SwordRingTransform);
    }
};

} // namespace tarnwick
