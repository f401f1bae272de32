#pragma once

#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"
#include "net/schema/GameMode.h"
#include <variant>

namespace tarnwick
{

/// Collects the events that would be worth counting. It accepts every call but sends nothing anywhere, except text that
/// a player has written in order to send it.
class AnalyticsManager : public Singleton<AnalyticsManager>
{
public:
    using EventData = std::vector<std::pair<std::string, std::variant<std::string, bool, int, GameMode>>>;

    /// Which services receive the events, in a build that has such services. This build has none, so these flags have
    /// no effect.
    bool SendDataToAnalyticsService = false;
    bool SendEventDataToLogService = false;

    static void Describe(TypeOf<AnalyticsManager>& type);

    void LogEvent(const std::string& /*eventName*/, const EventData& /*eventData*/) {}
    void LogDebugEvent(const std::string& /*eventName*/, const std::string& /*details*/) {}
    /// Writes to the log only.
    void LogNonCrashingError(const std::string& type, const std::string& error)
    {
        TheLog().Warning(type + ": " + error);
    }
    void LogWWWError(const std::string& /*wwwError*/, const std::string& /*url*/) {}
    void LogWebLinkButtonClickedEvent(const std::string& /*url*/) {}
    void LogTwitchChatInfo(const std::string& /*channelName*/, int /*numChatters*/, int /*numChattersDigits*/) {}
    void LogLastBotStandingVictory(const std::string& /*winnerPlayfabId*/,
                                   DamageSourceType /*runnerUpKilledWithDamageType*/, bool /*runnerUpWasKicked*/,
                                   int /*winnerKillCount*/, int /*runnerUpKillCount*/, bool /*hasLegDamage*/)
    {
    }
    void LogSuccessfulConnectionEvent(const std::string& /*eventName*/, const std::string& /*connectionType*/,
                                      float /*timeToConnect*/)
    {
    }
    /// Sends the answer to the backend, where its operators can read it.
    void LogTitleScreenSurveyEvent(const std::string& eventName, const std::string& answer,
                                   const std::string& followUpAnswer);
    void OnMainMenuEnter() {}
    void OnGameModeEnter(const std::string& /*gameMode*/) {}
    void OnExitGame() {}

    /// The player's progress, to be sent along with an event. Empty in a scene without a game.
    static EventData GetMetagameProgress();
};

} // namespace tarnwick
