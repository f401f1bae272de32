#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a trigger volume that the editor uses to measure and pick its object.
class TriggerWorksInLevelEditor : public Component
{
};

} // namespace tarnwick
