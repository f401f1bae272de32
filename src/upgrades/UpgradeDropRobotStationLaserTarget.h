#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class UpgradeDropRobotStation;

/// The point where lasers hit a station that has landed outside the safe zone.
class UpgradeDropRobotStationLaserTarget : public Component
{
public:
    Ref<UpgradeDropRobotStation> ParentStation;

    static void Describe(TypeOf<UpgradeDropRobotStationLaserTarget>& type);
    void OnLaserExplosion();
};

} // namespace tarnwick
