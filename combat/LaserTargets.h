#pragma once

namespace tarnwick
{

class Character;

/// What robots ask of the manager of automated lasers. Ask through Neighbour<LaserTargets>(); without one no laser
/// aims at anybody.
class LaserTargets
{
public:
    virtual ~LaserTargets() = default;
    virtual bool IsTargetedByLaser(const Character& /*character*/) const { return false; }
};

} // namespace tarnwick
