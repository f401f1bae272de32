#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Travels with the camera of a mind that changes bodies: zones take it for the player.
class ConsciousnessTransferTriggerActivator : public Component
{
};

} // namespace tarnwick
