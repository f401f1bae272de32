#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

struct ControllerNotice;

/// Pauses the game with a message when the player's last controller disconnects, and replaces that message when a
/// controller is back. Every controller that connects belongs to the player.
class ControllerEventImplementation : public Component
{
public:
    /// Starts listening as soon as the devices are known.
    void SetAndRefreshMainPlayer();
    /// Starts listening, unless it already does.
    void CheckAndSetPlayerController();

    void OnStarted() override { SetAndRefreshMainPlayer(); }

private:
    void onControllerConnected(const ControllerNotice& notice);
    void onControllerDisconnected(const ControllerNotice& notice);
    void onControllerPreDisconnect(const ControllerNotice& notice);

    int _previousControllerCount = -1;
    bool _desconnectedMessageShown = false;
    bool _callbacksInitialized = false;
};

} // namespace tarnwick
