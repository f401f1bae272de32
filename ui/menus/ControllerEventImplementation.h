#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

struct ControllerNotice;

/// Pauses the game and says so when the player's last controller goes, and says when one is back. Every controller that
/// comes is his.
class ControllerEventImplementation : public Component
{
public:
    /// Begins to listen, as soon as the devices are known.
    void SetAndRefreshMainPlayer();
    /// Listens from now on, unless it does already.
    void CheckAndSetPlayerController();

    void OnStarted() override { SetAndRefreshMainPlayer(); }
    void OnDestroyed() override;

private:
    void onControllerConnected(const ControllerNotice& notice);
    void onControllerDisconnected(const ControllerNotice& notice);
    void onControllerPreDisconnect(const ControllerNotice& notice);

    int _previousControllerCount = -1;
    bool _desconnectedMessageShown = false;
    bool _callbacksInitialized = false;
};

} // namespace tarnwick
