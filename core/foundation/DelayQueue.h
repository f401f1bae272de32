#pragma once
#include "engine/world/App.h"
#include <optional>

namespace tarnwick
{

/// Items that may be taken out only from a moment on, in unscaled time. One that is not ready holds back none behind
/// it.
template <class T>
class DelayQueue
{
public:
    void Enqueue(T item) { Enqueue(std::move(item), Time().UnscaledNow); }
    void Enqueue(T item, double readyTime) { _items.push_back({std::move(item), readyTime}); }
    /// The first ready item, or none.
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
    /// Ready or not.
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
