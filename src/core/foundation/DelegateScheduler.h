#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Calls an action once after a delay in game time, which slow motion stretches and a pause stops. The scheduler
/// belongs to the gameplay scene; actions still pending when the scene ends are dropped.
class DelegateScheduler : public Singleton<DelegateScheduler>
{
public:
    struct TimedDelegate
    {
        double TimeToTrigger = 0;
        Callback<> DelegateToCall;
    };

    /// The action runs in the first frame whose game time is later than the due time, so never in the current frame.
    /// Actions due in the same frame run in the order in which they were scheduled. If the target of a method has been
    /// destroyed by then, the method is not called.
    void Schedule(Callback<> del, double secondsToWait);
    template <class T, class C>
    void Schedule(T* target, void (C::*method)(), double secondsToWait)
    {
        Schedule(Callback<>(target, method), secondsToWait);
    }
    /// Drops all pending actions. Actions can call this too.
    void ClearAll();

    void OnFrame() override;

private:
    std::vector<TimedDelegate> _timedCallbacks;
    std::vector<TimedDelegate> _timedCallbacksToAdd;
};

} // namespace tarnwick
