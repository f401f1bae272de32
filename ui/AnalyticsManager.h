#pragma once

#include "combat/effects/DamageSourceType.h"
#include "core/foundation/Singleton.h"
#include "net/schema/GameMode.h"
#include <variant>

namespace tarnwick
{

/// Where the game says what would be worth counting. It takes every call and sends nothing anywhere, except what a
/// player writes to be sent.
class AnalyticsManager : public Singleton<AnalyticsManager>
{
public:
    using EventData = std::vector<std::pair<std::string, std::variant<std::string, bool, int, GameMode>>>;

    /// Where a build that has such services wants its events to go. Ours has neither, whatever these say.
    bool SendDataToAnalyticsService = false;
    bool SendEventDataToLogService = false;

    static void Describe(TypeOf<AnalyticsManager>& type);

    void LogEvent(const std::string& /*eventName*/, const EventData& /*eventData*/) {}
    void LogDebugEvent(const std::string& /*eventName*/, const std::string& /*details*/) {}
    /// Into the log.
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
    /// To the backend, whose people read it there.
    void LogTitleScreenSurveyEvent(const std::string& eventName, const std::string& answer,
                                   const std::string& followUpAnswer);
    void OnMainMenuEnter() {}
    void OnGameModeEnter(const std::string& /*gameMode*/) {}
    void OnExitGame() {}

    /// How far the player has come, to go with an event; empty in a scene without a game.
    static EventData GetMetagameProgress();
};

} // namespace tarnwick
