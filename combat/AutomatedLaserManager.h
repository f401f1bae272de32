#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class Character;

/// Runs the lasers that aim by themselves.
class AutomatedLaserManager : public Singleton<AutomatedLaserManager>
{
public:
    bool IsTargetedByLaser(const Character&) const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
