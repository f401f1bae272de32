#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Lets the music of the third chapter follow the fight, wherever no lift plays its own.
class StoryModeMusicMonitor : public Singleton<StoryModeMusicMonitor>
{
public:
    void PlayChapter3NonElevatorMusic();

    void OnStarted() override;
    void OnDestroyed() override;

private:
    void onAIControllerEnabled();
};

} // namespace tarnwick
