#pragma once
#include "core/foundation/DelayQueue.h"
#include <deque>

namespace tarnwick
{

/// Limits how many items pass within any window of time, and keeps their order. All times are unscaled.
template <class T>
class ThrottledQueue
{
public:
    ThrottledQueue(int itemsPerTimePeriod, float timePeriodSeconds)
        : _itemsPerTimePeriod(itemsPerTimePeriod), _timePeriodSeconds(timePeriodSeconds)
    {
    }

    void Enqueue(T item)
    {
        const double now = Time().UnscaledNow;
        while (!_messageSendTimes.empty() && _messageSendTimes.front() < now - _timePeriodSeconds)
            _messageSendTimes.pop_front();
        const int count = _itemsWithinWindow = static_cast<int>(_messageSendTimes.size());
        double due = now;
        if (count >= _itemsPerTimePeriod)
        {
            _hasEverThrottled = true;
            due = _messageSendTimes[static_cast<size_t>(count - _itemsPerTimePeriod)] + _timePeriodSeconds;
        }
        _messageSendTimes.push_back(due);
        _delayQueue.Enqueue(std::move(item), due);
    }
    std::optional<T> TryDequeue() { return _delayQueue.TryDequeue(); }
    /// Includes items that are not due yet.
    int GetCount() const { return _delayQueue.GetCount(); }
    /// Removes all waiting items. Those that have already passed still count towards the limit.
    void ClearFutureItems()
    {
        _delayQueue.Clear();
        std::erase_if(_messageSendTimes, [now = Time().UnscaledNow](double time) { return time > now; });
    }
    /// How many items were within the window when the latest one was added, including those still waiting.
    int ItemsWithinWindow() const { return _itemsWithinWindow; }
    bool HasEverThrottled() const { return _hasEverThrottled; }

private:
    DelayQueue<T> _delayQueue;
    /// Times of past and planned items.
    std::deque<double> _messageSendTimes;
    int _itemsPerTimePeriod;
    float _timePeriodSeconds;
    int _itemsWithinWindow = 0;
    bool _hasEverThrottled = false;
};

} // namespace tarnwick
