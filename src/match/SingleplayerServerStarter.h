#pragma once
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

/// Starts a local session for a single player, because every game runs in a session.
class SingleplayerServerStarter : public TavrinGlobalEventListenerSingleton<SingleplayerServerStarter>
{
public:
    /// Calls `callback` when the session is running, or `failedCallback` if it cannot start. Does nothing while another
    /// start is in progress.
    void StartServerThenCall(std::function<void()> callback, std::function<void()> failedCallback = {});
    bool IsStartingGame() const { return static_cast<bool>(_startedCallback); }

    void OnSessionStarted() override;
    void OnSessionStartFailed(const std::string& reason) override;

private:
    std::function<void()> _startedCallback, _failedCallback;
};

} // namespace tarnwick
