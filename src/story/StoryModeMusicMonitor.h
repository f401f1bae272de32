#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Adapts the music of the third chapter to the fight, except where a lift plays its own.
class StoryModeMusicMonitor : public Singleton<StoryModeMusicMonitor>
{
public:
    void PlayChapter3NonElevatorMusic();

    void OnStarted() override;

private:
    void onAIControllerEnabled();
};

} // namespace tarnwick
