/*
 * Turns the log into a one-way switch: the first error that is neither chat nor relay noise sets
 * the crash flag and pauses the running game. Code that catches an error itself reports it through
 * the suppressed path, which stores its trace and logs no more than a warning. Notes for later
 * errors are kept by a piece of a trace and read back by the same piece.
 */
#include "core/foundation/ErrorManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/base/Text.h"
#include "flow/RunningGame.h"
#include "ui/InterfaceRoot.h"

namespace tarnwick
{

void ErrorManager::Describe(TypeOf<ErrorManager>& type)
{
    type.Field("RelayTransportNoise", &ErrorManager::RelayTransportNoise);
}

void ErrorManager::OnCreated()
{
    Singleton::OnCreated();
    _subscription = TheLog().Subscribe([this](const LogEntry& entry) { handleLog(entry); });
}

void ErrorManager::OnDisabled() { TheLog().Unsubscribe(_subscription); }

void ErrorManager::LogExceptionWithoutPausingGame(const std::exception& exception, const std::string& errorData,
                                                  bool onlyLogOnce)
{
    Log& log = TheLog();
    LogExceptionWithoutPausingGame(exception.what(), log.Trail ? log.Trail() : std::string(), errorData, onlyLogOnce);
}

void ErrorManager::LogExceptionWithoutPausingGame(const std::string& errorMessage, const std::string& stackTrace,
                                                  const std::string& errorData, bool onlyLogOnce)
{
    bool isNew = _alreadyLoggedSuppressedExceptions.insert(stackTrace).second;
    // Logged as a warning because handleLog reacts to errors and exceptions alone; an error here
    // would pause the game. With onlyLogOnce, a trace that is already in the set logs nothing.
    if (isNew || !onlyLogOnce)
        TheLog().Warning(errorMessage + (errorData.empty() ? "" : "\n" + errorData));
}

void ErrorManager::AddContextInfoForFutureCrash(const std::string& stacktraceContains,
                                                const std::string& dataToAddToInfoString)
{
    constexpr size_t longest = 500;
    auto [entry, isNew] = _contextInfoForFutureCrash.try_emplace(stacktraceContains, dataToAddToInfoString);
    if (isNew)
        return;
    std::string& text = entry->second;
    text += "|" + dataToAddToInfoString;
    // Cuts from the front, so the newest notes survive: 490 characters plus "|" plus 20 make 511,
    // and the oldest 11 go.
    if (text.size() > longest)
        text.erase(0, text.size() - longest);
}

void ErrorManager::ClearContextInfoForFutureCrash(const std::string& stacktraceContains)
{
    _contextInfoForFutureCrash[stacktraceContains].clear();
}

std::string ErrorManager::ContextInfoFor(const std::string& stacktraceContains) const
{
    auto found = _contextInfoForFutureCrash.find(stacktraceContains);
    return found == _contextInfoForFutureCrash.end() ? std::string() : found->second;
}

void ErrorManager::handleLog(const LogEntry& entry)
{
    if (_hasCrashed || (entry.Kind != LogKind::Error && entry.Kind != LogKind::Exception) ||
        entry.Text.starts_with(TwitchChatLogPrefix))
        return;
    auto holds = [&](std::string_view part) { return entry.Text.find(part) != std::string::npos; };
    if (std::any_of(RelayTransportNoise.begin(), RelayTransportNoise.end(), holds))
        return;
    // Set before the pause, so that an error logged while pausing returns early above.
    _hasCrashed = true;
    Neighbour<RunningGame>().OnGamePaused();
}

} // namespace tarnwick
