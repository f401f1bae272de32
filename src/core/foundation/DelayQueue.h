#pragma once
#include "engine/world/App.h"
#include <optional>

namespace tarnwick
{

/// A queue whose items can only be taken from a given time on, in unscaled time. An item that is not ready yet does not
/// block those behind it.
template <class T>
class DelayQueue
{
public:
    void Enqueue(T item) { Enqueue(std::move(item), Time().UnscaledNow); }
    void Enqueue(T item, double readyTime) { _items.push_back({std::move(item), readyTime}); }
    /// Removes and returns the first item that is ready, if any.
    std::optional<T> TryDequeue()
    {
        double now = Time().UnscaledNow;
        auto ready = std::find_if(_items.begin(), _items.end(),
                                  [&](const DelayQueueItem& item) { return item.ReadyTime <= now; });
        if (ready == _items.end())
            return {};
        std::optional<T> value = std::move(ready->Value);
        _items.erase(ready);
        return value;
    }
    /// Includes the items that are not ready yet.
    int GetCount() const { return static_cast<int>(_items.size()); }
    void Clear() { _items.clear(); }

private:
    struct DelayQueueItem
    {
        T Value;
        double ReadyTime;
    };
    std::vector<DelayQueueItem> _items;
};

} // namespace tarnwick
