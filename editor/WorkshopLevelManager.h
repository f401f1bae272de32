#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "flow/LevelDescription.h"
#include <vector>

namespace tarnwick
{

/// Knows the levels that players have made, and those that are being tried out.
class WorkshopLevelManager : public Singleton<WorkshopLevelManager>
{
public:
    virtual std::vector<LevelDescription> GetLevelsForPlaytest() const
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
