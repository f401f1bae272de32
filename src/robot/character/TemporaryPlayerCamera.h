#pragma once
#include "core/foundation/GlobalEventManager.h"

namespace tarnwick
{

/// Sits on a camera that a dead player has left in the level. It is removed when the player gets another camera.
class TemporaryPlayerCamera : public Component
{
public:
    void OnStarted() override
    {
        if (GlobalEventManager* events = GlobalEventManager::Instance())
            events->AddEventListener(GlobalEvents::DestroyTemporaryPlayerCameras, this, &TemporaryPlayerCamera::leave);
    }

private:
    void leave() { Self().Destroy(); }
};

} // namespace tarnwick
