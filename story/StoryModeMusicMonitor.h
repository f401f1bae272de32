#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Lets the music of the third and fourth chapter follow the fight.
class StoryModeMusicMonitor : public Singleton<StoryModeMusicMonitor>
{
public:
    void PlayChapter3NonElevatorMusic() { NotYet(); }
};

} // namespace tarnwick
