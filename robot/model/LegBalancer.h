#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Keeps a robot with four legs level, seen from its model. It stands on the object of the legs.
class LegBalancer : public Component
{
public:
    Ref<Object> CharacterModelTransform;
    virtual void SetEnabledFromManualAnimation(bool /*isEnabled*/) {}
};

} // namespace tarnwick
