#pragma once
#include "core/foundation/Singleton.h"
#include <set>

namespace tarnwick
{

/// Listens to the log. The first unexpected error or exception pauses the game and opens the ErrorWindow, whose only
/// exit leads to the main menu. Later errors are ignored until the scene is loaded again. Some known errors are only
/// recorded, and known noise is ignored.
class ErrorManager : public Singleton<ErrorManager>
{
public:
    /// Prefix of the chat client's log lines. They are ignored, because the client recovers by itself.
    static constexpr std::string_view TwitchChatLogPrefix = "[TwitchChat]";
    /// These mark a trace that comes from the callback for a changed or destroyed entity.
    static constexpr std::string_view EntityCallbackFrame = "State.ChangeCallback";
    static constexpr std::string_view DestroyedEntityFrame = ".Detached";

    /// Errors that contain one of these texts are noise from the network relays, and are ignored.
    std::vector<std::string> RelayTransportNoise;

    static void Describe(TypeOf<ErrorManager>& type);
    void OnCreated() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    bool HasCrashed() const { return _hasCrashed; }

    /// For code that catches an error and carries on. Records the error without pausing or stopping the game. With
    /// `onlyLogOnce`, an error with the same trace is only logged the first time.
    void LogExceptionWithoutPausingGame(const std::exception& exception, const std::string& errorData = {},
                                        bool onlyLogOnce = false);
    void LogExceptionWithoutPausingGame(const std::string& errorMessage, const std::string& stackTrace,
                                        const std::string& errorData, bool onlyLogOnce);
    /// The stack traces of all errors recorded that way.
    const std::set<std::string>& SuppressedExceptions() const { return _alreadyLoggedSuppressedExceptions; }

    /// Stores text to log with a later error whose trace contains `stacktraceContains`. Only the last 500 characters
    /// are kept.
    void AddContextInfoForFutureCrash(const std::string& stacktraceContains, const std::string& dataToAddToInfoString);
    void ClearContextInfoForFutureCrash(const std::string& stacktraceContains);
    /// Returns the text stored for that part of a trace.
    std::string ContextInfoFor(const std::string& stacktraceContains) const;
    /// Ends the program after four seconds of game time.
    void WaitThenExit();

private:
    void handleLog(const LogEntry& entry);
    std::string networkState() const;

    bool _hasCrashed = false;
    int _subscription = 0;
    std::set<std::string> _alreadyLoggedSuppressedExceptions;
    std::map<std::string, std::string> _contextInfoForFutureCrash;
};

} // namespace tarnwick
