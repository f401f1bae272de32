/*
 * Passes each entry to standard error and then to the listeners, in the order in which they
 * subscribed. Listeners may call back into the log, so the loop works on a copy of the list and
 * nesting is limited.
 */
#include "engine/base/Log.h"
#include <algorithm>
#include <cstdio>

namespace tarnwick
{

void Log::Write(LogKind kind, std::string text)
{
    LogEntry entry{kind, std::move(text), Trail ? Trail() : std::string()};
    if (Echo)
    {
        // Indexed by the kind, so the order must match LogKind.
        const char* names[] = {"", "warning: ", "error: ", "assertion: ", "exception: "};
        std::fprintf(stderr, "%s%s\n", names[static_cast<int>(kind)], entry.Text.c_str());
        if (kind >= LogKind::Error && !entry.Trace.empty())
            std::fprintf(stderr, "%s\n", entry.Trace.c_str());
    }
    // The entry has already been echoed and is only withheld from the listeners.
    if (_depth > 8) // a listener writes a new entry for every entry
        return;
    ++_depth;
    auto listeners = _subscriptions;
    for (const Subscription& subscription : listeners)
    {
        // Skips a listener that was unsubscribed during this round, since the copy still contains
        // it.
        bool still = std::any_of(_subscriptions.begin(), _subscriptions.end(),
                                 [&](const Subscription& s) { return s.Number == subscription.Number; });
        if (!still)
            continue;
        try
        {
            subscription.Call(entry);
        }
        catch (const std::exception& error)
        {
            // Writing this to the log instead would call the failing listener again.
            std::fprintf(stderr, "a log listener failed: %s\n", error.what());
        }
        catch (...)
        {
            std::fprintf(stderr, "a log listener failed\n");
        }
    }
    --_depth;
}

int Log::Subscribe(Listener listener)
{
    _subscriptions.push_back({++_lastSubscription, std::move(listener)});
    return _lastSubscription;
}

void Log::Unsubscribe(int subscription)
{
    std::erase_if(_subscriptions, [&](const Subscription& s) { return s.Number == subscription; });
}

} // namespace tarnwick
