#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Where lasers hit a station that has landed outside of the safe zone.
class UpgradeDropRobotStationLaserTarget : public Component
{
public:
    void OnLaserExplosion() { NotYet(); }
};

} // namespace tarnwick
