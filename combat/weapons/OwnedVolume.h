#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

class Robot;

/// A volume on a robot's model by which the robot does something to whatever touches it: kick probes, hit volumes. Seen
/// from the model that makes it.
class OwnedVolume : public Component
{
public:
    virtual void Initialize(Robot& /*owner*/) {}
    virtual void SetDamageActive(bool /*value*/) {}
};

} // namespace tarnwick
