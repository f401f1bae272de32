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

/// One thing that was told.
struct LogEntry
{
    LogKind Kind;
    std::string Text;
    /// The trail of callbacks that were running, innermost first: "JumpPad.OnTriggerEnter\n…". The same in every build.
    std::string Trace;
};

/// Where everything that goes wrong is told. The game listens to it: the error window and its filters read nothing
/// else.
class Log
{
public:
    using Listener = std::function<void(const LogEntry&)>;

    void Write(LogKind kind, std::string text);
    void Message(std::string text) { Write(LogKind::Message, std::move(text)); }
    void Warning(std::string text) { Write(LogKind::Warning, std::move(text)); }
    void Error(std::string text) { Write(LogKind::Error, std::move(text)); }

    /// A listener may write, subscribe and unsubscribe while it is called. Returns the number to unsubscribe by.
    int Subscribe(Listener listener);
    void Unsubscribe(int subscription);

    /// Asked for the trace of each entry; set by whoever runs callbacks.
    std::function<std::string()> Trail;
    /// Entries also go to standard error, messages included, unless a test wants quiet.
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
