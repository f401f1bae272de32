#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Calls an action once after some game time: later in slow motion, and not at all while the game is paused. The
/// scheduler belongs to the gameplay scene; whatever is still pending ends with it.
class DelegateScheduler : public Singleton<DelegateScheduler>
{
public:
    struct TimedDelegate
    {
        double TimeToTrigger = 0;
        Callback<> DelegateToCall;
    };

    /// Fires in the first frame whose game time is later than that moment, so never in this one. Those due together
    /// fire in the order in which they were scheduled. A method of something that is gone by then is not called.
    void Schedule(Callback<> del, double secondsToWait);
    template <class T, class C>
    void Schedule(T* target, void (C::*method)(), double secondsToWait)
    {
        Schedule(Callback<>(target, method), secondsToWait);
    }
    /// Nothing that is pending fires any more. Actions may call it too.
    void ClearAll();

    void OnFrame() override;

private:
    std::vector<TimedDelegate> _timedCallbacks;
    std::vector<TimedDelegate> _timedCallbacksToAdd;
};

} // namespace tarnwick
