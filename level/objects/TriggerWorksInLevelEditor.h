#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a trigger volume by which the editor measures its object and lets it be picked.
class TriggerWorksInLevelEditor : public Component
{
};

} // namespace tarnwick
