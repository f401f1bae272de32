#pragma once
#include "core/foundation/DelayQueue.h"
#include <deque>

namespace tarnwick
{

/// Lets through no more than so many items within any window of time, in their order. All times are unscaled.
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
    /// Due or not.
    int GetCount() const { return _delayQueue.GetCount(); }
    /// Nothing waits any more; what has left still counts.
    void ClearFutureItems()
    {
        _delayQueue.Clear();
        std::erase_if(_messageSendTimes, [now = Time().UnscaledNow](double time) { return time > now; });
    }
    /// Those that the latest item has found there; planned ones count.
    int ItemsWithinWindow() const { return _itemsWithinWindow; }
    bool HasEverThrottled() const { return _hasEverThrottled; }

private:
    DelayQueue<T> _delayQueue;
    /// Past and planned.
    std::deque<double> _messageSendTimes;
    int _itemsPerTimePeriod;
    float _timePeriodSeconds;
    int _itemsWithinWindow = 0;
    bool _hasEverThrottled = false;
};

} // namespace tarnwick
