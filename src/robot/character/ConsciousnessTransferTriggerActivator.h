#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Travels with the camera during a mind transfer. Zones treat it as the player.
class ConsciousnessTransferTriggerActivator : public Component
{
};

} // namespace tarnwick
