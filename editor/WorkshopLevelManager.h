#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/settings/DifficultyTier.h"

namespace tarnwick
{

/// Knows the levels that players have made, and those that are being tried out.
class WorkshopLevelManager : public Singleton<WorkshopLevelManager>
{
public:
    /// Of the first level to be tried out.
    virtual DifficultyTier GetPlaytestDifficultyTier() const
    {
        NotYet();
        return DifficultyTier::None;
    }
};

} // namespace tarnwick
