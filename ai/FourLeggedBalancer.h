#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Keeps a robot with four legs level. It stands on the object of the legs.
class FourLeggedBalancer : public Component
{
public:
    Ref<Object> CharacterModelTransform;

    void SetEnabledFromManualAnimation(bool /*isEnabled*/) { NotYet(); }
};

} // namespace tarnwick
