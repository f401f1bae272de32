#include "core/foundation/DelegateScheduler.h"

namespace tarnwick
{

void DelegateScheduler::Schedule(Callback<> del, double secondsToWait)
{
    _timedCallbacksToAdd.push_back({Time().Now + secondsToWait, std::move(del)});
}

void DelegateScheduler::ClearAll()
{
    _timedCallbacks.clear();
    _timedCallbacksToAdd.clear();
}

void DelegateScheduler::OnFrame()
{
    std::move(_timedCallbacksToAdd.begin(), _timedCallbacksToAdd.end(), std::back_inserter(_timedCallbacks));
    _timedCallbacksToAdd.clear();
    for (size_t i = 0; i < _timedCallbacks.size();)
    {
        if (!(_timedCallbacks[i].TimeToTrigger < Time().Now))
        {
            ++i;
            continue;
        }
        // Removed before it runs: an action that fails must not run again, and an action may clear the list.
        Callback<> due = std::move(_timedCallbacks[i].DelegateToCall);
        _timedCallbacks.erase(_timedCallbacks.begin() + static_cast<ptrdiff_t>(i));
        App::Current().World.Guard(*this, "scheduled action", [&] { due(); });
    }
}

} // namespace tarnwick
