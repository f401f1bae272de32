#include "match/SingleplayerServerStarter.h"
#include "engine/session/Session.h"

namespace tarnwick
{

void SingleplayerServerStarter::StartServerThenCall(std::function<void()> callback)
{
    if (_startedCallback)
        return;
    _startedCallback = std::move(callback);
    TheSession().StartSinglePlayer();
}

void SingleplayerServerStarter::OnSessionStarted()
{
    if (!_startedCallback)
        return; // another kind of game
    _startedCallback();
    _startedCallback = nullptr;
}

void SingleplayerServerStarter::OnSessionStartFailed(const std::string&) { _startedCallback = nullptr; }

} // namespace tarnwick
