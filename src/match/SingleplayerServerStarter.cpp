#include "match/SingleplayerServerStarter.h"
#include "engine/session/Session.h"

namespace tarnwick
{

void SingleplayerServerStarter::StartServerThenCall(std::function<void()> callback,
                                                    std::function<void()> failedCallback)
{
    if (_startedCallback)
        return;
    _startedCallback = std::move(callback);
    _failedCallback = std::move(failedCallback);
    try
    {
        TheSession().StartSinglePlayer();
    }
    catch (const SessionError& error)
    {
        OnSessionStartFailed(error.what());
    }
}

void SingleplayerServerStarter::OnSessionStarted()
{
    if (!_startedCallback)
        return; // not started by this class
    App::Current().World.Guard(*this, "StartedCallback", _startedCallback);
    _startedCallback = _failedCallback = nullptr;
}

void SingleplayerServerStarter::OnSessionStartFailed(const std::string& reason)
{
    if (!std::exchange(_startedCallback, nullptr))
        return;
    TheLog().Warning("The local server could not be started: " + reason);
    if (const std::function<void()> failed = std::exchange(_failedCallback, nullptr))
        failed();
}

} // namespace tarnwick
