#pragma once
#include "flow/DifficultyTier.h"

namespace tarnwick
{

/// What the records of runs ask of the endless mode's manager. Ask through Neighbour<EndlessTiers>().
class EndlessTiers
{
public:
    virtual ~EndlessTiers() = default;
    virtual int GetNumLevelsToBeatToStartDifficultyTier(DifficultyTier) const { return 0; }
};

} // namespace tarnwick
