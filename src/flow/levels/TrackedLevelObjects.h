#pragma once
#include "engine/world/Ref.h"
#include <vector>

namespace tarnwick
{

class AutomatedLaserBlastSource;
class JumpPad;
class LevelHazard;

/// Objects that enemies react to, in the order in which they were added.
class TrackedLevelObjects
{
public:
    std::vector<Ref<JumpPad>> JumpPads;
    std::vector<Ref<LevelHazard>> Hazards;
    std::vector<Ref<AutomatedLaserBlastSource>> LaserSources;
};

} // namespace tarnwick
