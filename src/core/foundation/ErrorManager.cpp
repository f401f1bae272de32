/*
 * Listens to the log and decides which errors stop the game. handleLog drops known noise, turns
 * tolerated errors into warnings, and treats the first error left over as the crash: it logs the
 * matching context, pauses the game and shows the error. After that it ignores further entries.
 * Its own warnings come back through the same subscription, but only errors and exceptions get
 * past its first test.
 */
#include "core/foundation/ErrorManager.h"
#include "core/foundation/Overlays.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/foundation/SplashScreenFlowManager.h"
#include "core/foundation/TimeManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"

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

// The log's callback holds `this`, so the subscription must not outlive the object.
void ErrorManager::OnDisabled() { TheLog().Unsubscribe(_subscription); }

void ErrorManager::OnDestroyed() { TheLog().Unsubscribe(_subscription); }

void ErrorManager::WaitThenExit()
{
    constexpr double secondsToRead = 4;
    App& app = App::Current();
    After(secondsToRead, [&app] { app.Quit(); });
}

void ErrorManager::LogExceptionWithoutPausingGame(const std::exception& exception, const std::string& errorData,
                                                  bool onlyLogOnce)
{
    Log& log = TheLog();
    LogExceptionWithoutPausingGame(exception.what(), log.Trail ? log.Trail() : std::string(), errorData, onlyLogOnce);
}

void ErrorManager::LogExceptionWithoutPausingGame(const std::string& errorMessage, const std::string& stackTrace,
                                                  const std::string& errorData, bool onlyLogOnce)
{
    constexpr size_t longestData = 2000; // the data may be the text of a whole level
    // The stack trace is the key, not the message: a second message with the same trace is dropped
    // if `onlyLogOnce` is set. The trace is remembered even when it is not set.
    bool isNew = _alreadyLoggedSuppressedExceptions.insert(stackTrace).second;
    // Must stay a warning: an error would go through handleLog again and could count as a crash.
    if (isNew || !onlyLogOnce)
        TheLog().Warning(errorMessage + (errorData.empty() ? "" : "\n" + errorData.substr(0, longestData)));
}

void ErrorManager::AddContextInfoForFutureCrash(const std::string& stacktraceContains,
                                                const std::string& dataToAddToInfoString)
{
    constexpr size_t longest = 500;
    // Only the first text for a key is stored as it is; later ones are appended below.
    auto [entry, isNew] = _contextInfoForFutureCrash.try_emplace(stacktraceContains, dataToAddToInfoString);
    if (isNew)
        return;
    std::string& text = entry->second;
    text += "|" + dataToAddToInfoString;
    // Cuts from the front, so the newest context survives: 480 characters plus "|" and 30 more
    // make 511, and the oldest 11 go.
    if (text.size() > longest)
        text.erase(0, text.size() - longest);
}

void ErrorManager::ClearContextInfoForFutureCrash(const std::string& stacktraceContains)
{
    // Keeps the entry with an empty text, which handleLog skips.
    _contextInfoForFutureCrash[stacktraceContains].clear();
}

std::string ErrorManager::ContextInfoFor(const std::string& stacktraceContains) const
{
    // Needs the exact key that was used for adding, while handleLog looks for the key anywhere
    // inside a trace.
    auto found = _contextInfoForFutureCrash.find(stacktraceContains);
    return found == _contextInfoForFutureCrash.end() ? std::string() : found->second;
}

std::string ErrorManager::networkState() const
{
    const SessionHistory& history = SceneTransitionManager::History();
    auto yesOrNo = [](bool value) { return value ? "True" : "False"; };
    return Format("Time: {0}, last disconnect {1}, was connected {2}, suppressed: {3}, scene loaded in session: {4}",
                  static_cast<float>(Time().RealNow()), history.LastDisconnectTime,
                  yesOrNo(history.LastDisconnectHadTavrinRunning), yesOrNo(history.HasSuppressedDestroyForceCrash),
                  yesOrNo(history.HasLoadedSceneWithTavrin));
}

void ErrorManager::handleLog(const LogEntry& entry)
{
    const std::string &text = entry.Text, &trace = entry.Trace;
    // Once an error has counted as the crash, the ones that follow from it must not replace it in
    // the error window.
    if (_hasCrashed || (entry.Kind != LogKind::Error && entry.Kind != LogKind::Exception) ||
        text.starts_with(TwitchChatLogPrefix))
        return;
    auto recordOnly = [&](const std::string& data = {}) { LogExceptionWithoutPausingGame(text, trace, data, true); };
    if (text.starts_with("<RL") || trace.starts_with("PlayFabPlayerStatsManager"))
        return recordOnly();
    // An entity can change or disappear while code still acts on its old state.
    if (trace.find(EntityCallbackFrame) != std::string::npos || Split(trace, '\n')[0].ends_with(DestroyedEntityFrame))
    {
        // networkState reports this as "suppressed", so a later session error shows that an entity
        // error was passed over before it.
        SceneTransitionManager::History().HasSuppressedDestroyForceCrash = true;
        return recordOnly();
    }
    // Matches anywhere in the text and leaves no record, unlike the cases above.
    if (std::any_of(RelayTransportNoise.begin(), RelayTransportNoise.end(),
                    [&](const std::string& noise) { return text.find(noise) != std::string::npos; }))
        return;
    if (text.starts_with(SplashScreenFlowManager::ArrivedWithSessionRunning))
        return recordOnly(networkState());
    // Does not return: the network state is logged first, then the error goes on and can still
    // count as the crash.
    if (text.find(Session::AlreadyRunning) != std::string::npos ||
        text.find("Multiplayer server start called when already running") != std::string::npos)
        TheLog().Warning(networkState());
    // Comes after the warning above, so a start refused with this trace still leaves the network
    // state in the log.
    if (trace.find("ConsoleSingleInstanceGuard") != std::string::npos)
        return;

    // Set before the steps below, because an error logged by one of them would enter this method
    // again.
    _hasCrashed = true;
    // One trace can contain several fragments; the context of each is logged.
    for (const auto& [fragment, context] : _contextInfoForFutureCrash)
        if (trace.find(fragment) != std::string::npos && !context.empty())
            TheLog().Warning("Context of that error: " + context);
    if (TimeManager* time = TimeManager::Instance()) // the error may come from a listener of the pause
        App::Current().World.Guard(*this, "OnGamePaused", [&] { time->OnGamePaused(); });
    // The pause does not depend on the overlays: without them the game still stops, but no window
    // is shown.
    if (Overlays* overlays = Above<Overlays>())
        overlays->ShowError(text + " " + trace);
}

} // namespace tarnwick
