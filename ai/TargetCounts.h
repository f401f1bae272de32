#pragma once

namespace tarnwick
{

class Character;

/// What robots ask of the AI manager. Ask through Neighbour<TargetCounts>(); without one nobody is a target.
class TargetCounts
{
public:
    virtual ~TargetCounts() = default;
    virtual int GetNumEnemiesTargetingCharacter(const Character& /*character*/) const { return 0; }
};

} // namespace tarnwick
