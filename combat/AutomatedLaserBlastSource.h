#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// A gun of a level that fires by itself.
class AutomatedLaserBlastSource : public Component
{
public:
    bool DepriotizeIfOthersPresent = false;
    /// It belongs to the stadium, and stays known when its level goes.
    bool PreserveTrackingAfterLevelCleanup = false;
};

} // namespace tarnwick
