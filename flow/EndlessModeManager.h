#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/settings/DifficultyTier.h"

namespace tarnwick
{

/// Knows the tiers of the endless mode.
class EndlessModeManager : public Singleton<EndlessModeManager>
{
public:
    virtual int GetNumLevelsToBeatToStartDifficultyTier(DifficultyTier) const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
