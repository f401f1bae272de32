#pragma once
#include "flow/DifficultyTier.h"

namespace tarnwick
{

/// What the records of runs ask of the manager of players' own levels. Ask through Neighbour<PlaytestLevels>().
class PlaytestLevels
{
public:
    virtual ~PlaytestLevels() = default;
    /// Of the first level to be tried out.
    virtual DifficultyTier GetPlaytestDifficultyTier() const { return DifficultyTier::None; }
};

} // namespace tarnwick
