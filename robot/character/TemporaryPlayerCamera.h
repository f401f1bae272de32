#pragma once
#include "core/foundation/GlobalEventManager.h"

namespace tarnwick
{

/// On a camera that a dead player has left in the level: it goes when he sees through another.
class TemporaryPlayerCamera : public Component
{
public:
    void OnStarted() override
    {
        if (GlobalEventManager* events = GlobalEventManager::Instance())
            events->AddEventListener(GlobalEvents::DestroyTemporaryPlayerCameras, this, &TemporaryPlayerCamera::leave);
    }
    void OnDestroyed() override
    {
        if (GlobalEventManager* events = GlobalEventManager::Instance())
            events->RemoveEventListener(GlobalEvents::DestroyTemporaryPlayerCameras, this,
                                        &TemporaryPlayerCamera::leave);
    }

private:
    void leave() { Self().Destroy(); }
};

} // namespace tarnwick
