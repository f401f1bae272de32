#pragma once
#include "core/persistence/MetagameProgress.h"

namespace tarnwick
{

/// How far the story has come, for the rules of GameModeManager. Ask through Neighbour<StoryProgress>().
class StoryProgress
{
public:
    virtual ~StoryProgress() = default;
    virtual MetagameProgress GetProgress() const { return MetagameProgress::P0_None; }
};

} // namespace tarnwick
