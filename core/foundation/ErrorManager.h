#pragma once
#include "core/foundation/Singleton.h"
#include <set>

namespace tarnwick
{

/// Listens to the log. The first unexpected error or exception pauses the game and opens the ErrorWindow, whose only
/// way out is the main menu; whatever comes after it is ignored until the scene is loaded anew. Some known errors are
/// only recorded, and known noise is left out.
class ErrorManager : public Singleton<ErrorManager>
{
public:
    /// What the chat client's log lines begin with. It recovers by itself.
    static constexpr std::string_view TwitchChatLogPrefix = "[TwitchChat]";
    /// How traces show that an entity was told of a change, or of its end.
    static constexpr std::string_view EntityCallbackFrame = "State.ChangeCallback";
    static constexpr std::string_view DestroyedEntityFrame = ".Detached";

    /// Errors that hold one of these are noise of the network's relays.
    std::vector<std::string> RelayTransportNoise;

    static void Describe(TypeOf<ErrorManager>& type);
    void OnCreated() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    bool HasCrashed() const { return _hasCrashed; }

    /// For those who catch an error and go on: it is recorded, and the game neither pauses nor stops. With
    /// `onlyLogOnce` a second one from the same place is left out.
    void LogExceptionWithoutPausingGame(const std::exception& exception, const std::string& errorData = {},
                                        bool onlyLogOnce = false);
    void LogExceptionWithoutPausingGame(const std::string& errorMessage, const std::string& stackTrace,
                                        const std::string& errorData, bool onlyLogOnce);
    /// The traces of all that was recorded that way.
    const std::set<std::string>& SuppressedExceptions() const { return _alreadyLoggedSuppressedExceptions; }

    /// Texts that belong to a later error whose trace contains `stacktraceContains`; the last 500 characters are kept.
    void AddContextInfoForFutureCrash(const std::string& stacktraceContains, const std::string& dataToAddToInfoString);
    void ClearContextInfoForFutureCrash(const std::string& stacktraceContains);
    /// What was added for that piece of a trace.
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
