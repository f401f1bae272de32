#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A station with upgrades that has fallen from the sky.
class UpgradeDropRobotStation : public Component
{
public:
    /// What falls.
    Ref<Object> FallingRoot;
    /// It has left the safe zone.
    void OnTriggeredByAutoLaserArea() { NotYet(); }
};

} // namespace tarnwick
