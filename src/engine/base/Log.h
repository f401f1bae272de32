#pragma once
#include <functional>
#include <string>
#include <vector>

namespace tarnwick
{

enum class LogKind
{
    Message,
    Warning,
    Error,
    Assertion,
    Exception
};

struct LogEntry
{
    LogKind Kind;
    std::string Text;
    /// The trail of callbacks that were running, innermost first: "JumpPad.OnTriggerEnter\n…". The same in every build.
    std::string Trace;
};

/// Receives everything that goes wrong. The game listens to it: the error window and its filters have no other source.
class Log
{
public:
    using Listener = std::function<void(const LogEntry&)>;

    void Write(LogKind kind, std::string text);
    void Message(std::string text) { Write(LogKind::Message, std::move(text)); }
    void Warning(std::string text) { Write(LogKind::Warning, std::move(text)); }
    void Error(std::string text) { Write(LogKind::Error, std::move(text)); }

    /// A listener may write, subscribe and unsubscribe while it is called. Returns the id for Unsubscribe.
    int Subscribe(Listener listener);
    void Unsubscribe(int subscription);

    /// Returns the trace for a new entry. Set by the code that runs callbacks.
    std::function<std::string()> Trail;
    /// Whether all entries, including plain messages, also go to standard error. Tests switch it off to keep quiet.
    bool Echo = true;

private:
    struct Subscription
    {
        int Number;
        Listener Call;
    };
    std::vector<Subscription> _subscriptions;
    int _lastSubscription = 0;
    int _depth = 0;
};

} // namespace tarnwick
