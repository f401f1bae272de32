#pragma once
#include "engine/world/Ref.h"
#include <vector>

namespace tarnwick
{

class AutomatedLaserBlastSource;
class JumpPad;
class LevelHazard;

/// What enemies look out for, in the order in which it came.
class TrackedLevelObjects
{
public:
    std::vector<Ref<JumpPad>> JumpPads;
    std::vector<Ref<LevelHazard>> Hazards;
    std::vector<Ref<AutomatedLaserBlastSource>> LaserSources;
};

} // namespace tarnwick
