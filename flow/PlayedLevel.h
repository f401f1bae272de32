#pragma once
#include "core/persistence/MetagameProgress.h"
#include "flow/LevelTags.h"
#include <string>

namespace tarnwick
{

/// What the records of runs ask of the level manager. Ask through Neighbour<PlayedLevel>(); without one there is no
/// level.
class PlayedLevel
{
public:
    virtual ~PlayedLevel() = default;
    // The one at which the run stands.
    virtual std::string GetCurrentTemplateName() const { return {}; }
    virtual MetagameProgress GetCurrentProgressTrigger() const { return MetagameProgress::P0_None; }
    virtual bool LastSpawnedLevelHasTag(LevelTags) const { return false; }
};

} // namespace tarnwick
