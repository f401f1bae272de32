#pragma once
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

/// Every game runs in a session: starts the local one for a player who plays alone.
class SingleplayerServerStarter : public TavrinGlobalEventListenerSingleton<SingleplayerServerStarter>
{
public:
    /// Calls the first once the session runs, or the second when it cannot. Ignored while another start is under way.
    void StartServerThenCall(std::function<void()> callback, std::function<void()> failedCallback = {});
    bool IsStartingGame() const { return static_cast<bool>(_startedCallback); }

    void OnSessionStarted() override;
    void OnSessionStartFailed(const std::string& reason) override;

private:
    std::function<void()> _startedCallback, _failedCallback;
};

} // namespace tarnwick
