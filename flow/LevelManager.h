#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "flow/LevelDescription.h"
#include "flow/LevelTags.h"

namespace tarnwick
{

class MeleeImpactArea;

/// Chooses, spawns and clears away levels.
class LevelManager : public Singleton<LevelManager>
{
public:
    /// The one at which the run stands; may be none.
    virtual const LevelDescription* GetCurrentLevelDescription() const
    {
        NotYet();
        return nullptr;
    }
    virtual bool IsSpawningCurrentLevel() const
    {
        NotYet();
        return false;
    }
    /// Empty before the first.
    virtual std::string GetLastSpawnedLevelID() const
    {
        NotYet();
        return {};
    }
    virtual bool LastSpawnedLevelHasTag(LevelTags) const
    {
        NotYet();
        return false;
    }
    /// By its index in the level; or none.
    MeleeImpactArea* GetNonMovingMeleeImpactAreaWithID(int /*uniqueIndex*/) const
    {
        NotYet();
        return nullptr;
    }
};

} // namespace tarnwick
