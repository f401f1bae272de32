#include "tests/support/game/StreamApp.h"
#include "engine/base/Files.h"
#include "tests/support/Await.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchManager.h"

namespace tarnwick
{

StreamApp::StreamApp(const std::map<std::string, std::string>& saves, int coinsEarnedPerMinute)
{
    for (const auto& [name, text] : saves)
        Files::WriteText(Settings.Saves + "/" + name, text);
    Preferences.Set("twitch.chat", There.Url);
    TwitchChatThrottlingManager& throttle = *TwitchChatThrottlingManager::Instance();
    throttle.ItemsPer = throttle.ThresholdForHighTrafficMode = throttle.MostAnswersToOneViewer =
        1000; // tests send more than people do
    throttle.Initialize();
    TwitchManager::Instance()->LogIn("Ida", "oauth:right");
    if (!Await([] { return TwitchManager::Instance()->IsConnected(); }, [this] { There.Serve(), Frame(0.001f); }))
        throw std::runtime_error("the streamer cannot log in");
    TwitchManager::Instance()->SetCoinsEarnedPerMinute(coinsEarnedPerMinute);
    SetMode(GameMode::Twitch);
    TwitchCurrencyManager::Instance()->Initialize();
    TwitchBettingManager::Instance()->Initialize();
    Frames();
}

std::vector<std::string> StreamApp::Answers()
{
    // First lets the queue send its messages. The one below bypasses it, so it arrives last.
    Frames(20);
    TwitchManager::Instance()->SendChatMessage("that is all");
    const std::string start = "PRIVMSG #ida :", end = start + "that is all";
    if (!Await([&] { return std::ranges::find(There.Heard, end) != There.Heard.end(); }, [this] { There.Serve(); }))
        throw std::runtime_error("the chat has received nothing");
    std::vector<std::string> answers;
    for (const std::string& line : There.Heard)
        if (line.starts_with(start) && line != end)
            answers.push_back(line.substr(start.size()));
    There.Heard.clear();
    return answers;
}

std::vector<std::string> StreamApp::Say(const std::string& userName, const std::string& text, bool isMod)
{
    TwitchChatClient::Instance()->Deliver({.UserName = userName, .PlainText = text, .IsMod = isMod});
    return Answers();
}

} // namespace tarnwick
