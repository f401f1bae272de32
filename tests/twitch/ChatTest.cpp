#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"
#include "tests/support/Await.h"
#include "tests/support/ChatServer.h"
#include "tests/support/WebServer.h"
#include "tests/support/game/GameApp.h"
#include "twitch/ChatLine.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCommandDocsManager.h"
#include "twitch/TwitchLoginFailureReason.h"
#include "twitch/TwitchManager.h"
#include <gtest/gtest.h>
#include <thread>

namespace tarnwick
{

namespace
{
/// A streamer at the title screen, and a chat server that the test controls.
class ChatTest : public testing::Test
{
public:
    GameApp App;
    ChatServerByHand There;
    std::vector<ChatMessage> Said;
    std::vector<std::string> Joined, Outcomes;
    std::string Log;

    ChatTest()
    {
        App.Preferences.Set("twitch.chat", There.Url);
        App.Log.Subscribe([this](const LogEntry& entry) { Log += entry.Text + "\n"; });
        chat().AddChatMessageListener(
            Callback<const ChatMessage&>([this](const ChatMessage& message) { Said.push_back(message); }));
        chat().AddUserJoinedListener(Callback<const std::string&, const std::string&>(
            [this](const std::string& user, const std::string& channel) { Joined.push_back(user + " " + channel); }));
        GlobalEventManager& events = *GlobalEventManager::Instance();
        events.AddEventListener(GlobalEvents::TwitchLoginSuccess, Callback<>([this] { Outcomes.emplace_back("in"); }));
        events.AddEventListener(GlobalEvents::TwitchLoginFailed, Callback<const TwitchLoginFailureReason&>(
                                                                     [this](const TwitchLoginFailureReason& why)
                                                                     { Outcomes.push_back(why.ShortExplanation); }));
    }
    void TearDown() override
    {
        EXPECT_EQ(App.Errors, std::vector<std::string>());
        EXPECT_EQ(Log.find("right"), std::string::npos) << "the token is a secret";
    }

    static TwitchChatClient& chat() { return *TwitchChatClient::Instance(); }
    static TwitchManager& manager() { return *TwitchManager::Instance(); }
    bool until(const std::function<bool()>& condition)
    {
        return Await(condition, [this] { There.Serve(), App.Frame(0.001); });
    }
    void logIn(const std::string& token = "oauth:right")
    {
        const size_t before = Outcomes.size();
        manager().LogIn("Ida", token);
        ASSERT_TRUE(until([&] { return Outcomes.size() > before; }));
    }
    void awaitLine(const std::string& line)
    {
        EXPECT_TRUE(until([&] { return std::ranges::count(There.Heard, line) > 0; })) << line;
    }
};

std::string said(const std::string& tags, const std::string& text)
{
    return "@" + tags + " :bo!bo@test PRIVMSG #ida :" + text;
}
} // namespace

TEST(ChatLine, TellsWhatWasSaidAndByWhom)
{
    const ChatMessage cheer = ChatLine(said("badges=subscriber/12,bits/100;bits=250;color=#FF7F50;display-name=Bo;"
                                            "emotes=1902:6-10/25:12-16,0-4;mod=1",
                                            "Kappa Keepo Kappa"))
                                  .Said();
    EXPECT_EQ(cheer.UserName, "Bo");
    EXPECT_EQ(cheer.CheerBits, 250);
    EXPECT_EQ(cheer.UserNameColor, "#FF7F50");
    EXPECT_TRUE(cheer.IsMod && cheer.IsSubscriber);
    ASSERT_EQ(cheer.Emotes.size(), 3u);
    EXPECT_EQ(cheer.Emotes[0].Name + cheer.Emotes[1].Name + cheer.Emotes[2].Id, "KappaKeepo25");

    const std::string answers =
        "emotes=25:11-15;reply-parent-msg-id=7;reply-parent-display-name=Jo\\sMo;reply-parent-user-login=";
    const ChatMessage answer = ChatLine(said(answers + "jomo", "@Jo Mo Hi, Kappa")).Said();
    ASSERT_EQ(answer.Emotes.size(), 1u);
    EXPECT_EQ(answer.PlainText + answer.Emotes[0].Name, "Hi, KappaKappa");
    EXPECT_TRUE(answer.IsToViewer);
    EXPECT_FALSE(ChatLine(said(answers + "ida", "hi")).Said().IsToViewer);

    const struct
    {
        std::string Tags, Text, Name, Plain;
    } cases[] = {{"display-name=Bö\\sBo", "hi", "bo", "hi"}, // nobody could find the viewer by any other name
                 {"display-name=BO",
                  "\x01"
                  "ACTION waves\x01",
                  "BO", "waves"},
                 {"bits=99999999999;emotes=25:0-4", "hi", "bo", "hi"},
                 {"bits=-5;color=red;emotes=25:3-1,x-y,0-/:0-0/;;;=",
                  "a\x02"
                  "b\xFF",
                  "bo", "a b\xEF\xBF\xBD"},
                 {"", "!coins :x  y ", "bo", "!coins :x  y"},
                 {"reply-parent-msg-id=7", "@Ida !coins", "bo", "!coins"},
                 {"reply-parent-msg-id=7", "@Ida", "bo", "@Ida"},
                 {"", "@Ida !coins", "bo", "@Ida !coins"},
                 {"", "!bet gold 20 \U000E0000", "bo", "!bet gold 20"}};
    for (const auto& one : cases)
    {
        const ChatMessage message = ChatLine(said(one.Tags, one.Text)).Said();
        EXPECT_EQ(message.UserName, one.Name);
        EXPECT_EQ(message.PlainText, one.Plain);
        EXPECT_EQ(message.CheerBits, 0);
        EXPECT_EQ(message.UserNameColor + std::to_string(message.Emotes.size()), "0");
    }
}

TEST_F(ChatTest, TheStreamerLogsInAndHearsHisViewers)
{
    logIn();
    EXPECT_EQ(Outcomes, std::vector<std::string>{"in"});
    EXPECT_EQ(manager().GetStreamerName() + manager().CurrentChannelName(), "idaida");
    EXPECT_EQ(manager().GetOauthToken(false) + manager().GetOauthToken(true), "rightoauth:right");
    There.Say("PING :tmi.test");
    There.Say(":bo!bo@test JOIN #ida");
    There.Say(said("bits=100", "Cheer100"));
    There.Say(":bo!bo@test PRIVMSG #elsewhere :hi");
    ASSERT_TRUE(until([&] { return !Said.empty(); }));
    awaitLine("PONG :tmi.test");
    EXPECT_EQ(Said.size(), 1u);
    EXPECT_EQ(Joined, std::vector<std::string>{"bo ida"});

    // Sends only a single line, and cuts it to the maximum length.
    chat().Send("ida", "a\r\nPRIVMSG #ida :/ban bo" + std::string(1, '\0') + "\n!");
    awaitLine("PRIVMSG #ida :aPRIVMSG #ida :/ban bo!");
    chat().Send("ida", "\r /\n./ban bo");
    awaitLine("PRIVMSG #ida :ban bo");
    chat().Send("elsewhere", "nobody hears that");
    There.Heard.clear();
    std::string endless = "a";
    while (endless.size() < 2000)
        endless += "ü";
    chat().Send("ida", endless);
    ASSERT_TRUE(until([&] { return !There.Heard.empty(); }));
    EXPECT_EQ(There.Heard.front().size(), 509u) << "two bytes for the end, and no half letter";
    EXPECT_EQ(FromCodePoints(ToCodePoints(There.Heard.front())), There.Heard.front());
}

TEST_F(ChatTest, EachLoginHasOneOutcome)
{
    logIn("oauth:wrong");
    EXPECT_EQ(Outcomes.back(), "INVALID AUTH TOKEN");
    App.Preferences.Set("twitch.chat", "irc://127.0.0.1:1");
    logIn();
    EXPECT_EQ(Outcomes.back(), "twitchNoConnection");
    for (const char* nowhere : {"none", "http://127.0.0.1:1/", "irc://"})
    {
        App.Preferences.Set("twitch.chat", nowhere);
        logIn();
        EXPECT_EQ(Outcomes.back(), "twitchNoConnection") << nowhere;
    }
    WebServer silent;
    App.Preferences.Set("twitch.chat", Replace(silent.Address, "http", "irc"));
    manager().LogIn("ida", "oauth:right");
    const size_t before = Outcomes.size();
    App.RunFor(19.5);
    EXPECT_EQ(Outcomes.size(), before);
    App.RunFor(1);
    EXPECT_EQ(Outcomes.back(), "twitchTimeout");

    App.Preferences.Set("twitch.chat", There.Url);
    logIn();
    EXPECT_TRUE(manager().IsConnected());
    EXPECT_EQ(Outcomes.size(), before + 2);
}

TEST_F(ChatTest, AnInterruptedChatComesBackByItself)
{
    logIn();
    for (int i = 0; i < 25; ++i)
        manager().EnqueueChatMessage("word"); // some of these have to wait
    manager().EnqueueReceipt("paid");
    const auto heard = [&](const char* line) { return std::ranges::count(There.Heard, line); };
    ASSERT_TRUE(until([&] { return heard("PRIVMSG #ida :word") + heard("PRIVMSG #ida :paid") == 20; }));
    for (const bool isAskedTo : {false, true})
    {
        const int logins = There.Logins;
        if (isAskedTo)
            There.Say(":tmi.test RECONNECT");
        else
            There.HangUp();
        ASSERT_TRUE(until([&] { return !manager().IsConnected(); }));
        EXPECT_EQ(manager().ChatTrouble(), "twitchInterrupted");
        manager().EnqueueChatMessage("dropped");
        ASSERT_TRUE(until([&] { return manager().IsConnected(); }));
        EXPECT_EQ(manager().ChatTrouble(), "");
        EXPECT_EQ(There.Logins, logins + 1);
    }
    EXPECT_EQ(Outcomes, std::vector<std::string>{"in"}) << "the player is not told";
    manager().EnqueueChatMessage("back");
    awaitLine("PRIVMSG #ida :back");
    EXPECT_EQ(heard("PRIVMSG #ida :dropped"), 0);
    EXPECT_EQ(heard("PRIVMSG #ida :word"), 25);
    EXPECT_EQ(heard("PRIVMSG #ida :paid"), 1);

    There.Token = "oauth:newer";
    There.HangUp();
    EXPECT_TRUE(until([] { return manager().ChatTrouble() == "twitchTurnedOut"; }));
    There.Token = RightToken;
    logIn();
    EXPECT_EQ(manager().ChatTrouble(), "");

    manager().LogOut();
    There.HangUp();
    ASSERT_TRUE(until([&] { return There.Logins == 5 && chat().HasJoined("ida"); }));
    EXPECT_FALSE(manager().IsConnected()) << "the streamer has logged out";
}

TEST_F(ChatTest, WhatIsSaidStaysWithinTheRateThatTheServiceAllows)
{
    logIn();
    TwitchChatThrottlingManager& throttle = *TwitchChatThrottlingManager::Instance();
    const auto countOf = [&](const std::string& word)
    {
        for (int i = 0; i < 20; ++i)
            There.Serve(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return std::ranges::count_if(There.Heard, [&](const std::string& line) { return line.ends_with(word); });
    };
    for (int i = 0; i < 25; ++i)
    {
        manager().EnqueueChatMessage("word");
        manager().EnqueueChatMessageIfLowTraffic("rest");
        EXPECT_EQ(throttle.IsHighTrafficMode(), i >= 9) << i; // each round adds two messages
    }
    App.RunFor(30.5);
    EXPECT_EQ(countOf("word"), 10) << "a slow line may have delayed the first messages";
    EXPECT_EQ(countOf("rest"), 10) << "nothing is left out while there is room";
    App.RunFor(2);
    EXPECT_EQ(countOf("word"), 25);
    throttle.TestThrottle();
    App.Frames(2);
    App.RunFor(62);
    EXPECT_EQ(countOf(" responses to avoid getting banned. Kappa"), 1);
    EXPECT_FALSE(throttle.IsHighTrafficMode()) << "it has calmed down";
}

TEST_F(ChatTest, WhoeverHasPaidIsAnsweredFirst)
{
    logIn();
    for (int i = 0; i < 60; ++i)
        manager().EnqueueChatMessage("word");
    std::string all;
    for (int i = 10; i < 70; ++i)
    {
        manager().EnqueueReceipt("robot" + std::to_string(i));
        all += "robot" + std::to_string(i) + " | ";
    }
    App.RunFor(31);
    awaitLine("PRIVMSG #ida :" + all.substr(45 * 10, 15 * 10 - 3));
    std::erase_if(There.Heard, [](const std::string& line) { return !line.starts_with("PRIVMSG"); });
    ASSERT_GE(There.Heard.size(), 22u);
    EXPECT_EQ(There.Heard[20], "PRIVMSG #ida :" + all.substr(0, 45 * 10 - 3)) << "several share a message";
}

TEST_F(ChatTest, WhoeverRepeatsHimselfSilencesNobody)
{
    logIn();
    for (int i = 0; i < 30; ++i)
        for (const char* question : {"!enemies", "!commands", "!admincommands", "!spawn sword1"})
            There.Say(said("", question));
    ASSERT_TRUE(until([&] { return Said.size() == 120; }));
    const double asked = App.Time.UnscaledNow;
    manager().EnqueueChatMessage("for another");
    awaitLine("PRIVMSG #ida :for another");
    EXPECT_LT(App.Time.UnscaledNow, asked + 5);
    const auto lists = [&]
    {
        return std::ranges::count_if(There.Heard, [](const std::string& line)
                                     { return line.find("Enemies") != line.npos && line.find("sword1") != line.npos; });
    };
    EXPECT_EQ(lists(), 1);
    EXPECT_EQ(std::ranges::count_if(There.Heard, [](const std::string& line)
                                    { return line.find(" You have to wait") != line.npos; }),
              TwitchChatThrottlingManager::Instance()->MostAnswersToOneViewer);
    App.RunFor(61);
    There.Say(said("", "!enemies"));
    EXPECT_TRUE(until([&] { return lists() == 2; }));
}

TEST_F(ChatTest, HelpIsThereBeforeTheGameBegins)
{
    logIn();
    There.Say(said("", "!COMMANDS"));
    There.Say(said("", "!spawnally sword1"));
    awaitLine("PRIVMSG #ida :" + TwitchCommandDocsManager::Instance()->GetCommandsString());
    awaitLine("PRIVMSG #ida :bo You have to wait for the game to start. FunRun");
    There.Say(said("", "!enemies"));
    EXPECT_TRUE(until(
        [&]
        {
            return std::ranges::any_of(There.Heard,
                                       [](const std::string& line) { return line.find("bow1 (15)") != line.npos; });
        }));
}

TEST_F(ChatTest, SettingsOutlastTheProgramAndOlderOnesAreBroughtUpToDate)
{
    EXPECT_EQ(manager().GetCoinsEarnedPerMinute(), 10);
    EXPECT_EQ(manager().GetNewViewerStartingCoins(), 100);
    manager().SetCoinsEarnedPerMinute(7);
    const std::string file = App.Settings.Saves + "/TwitchData.json";
    App.FlushSaves();
    std::string saved = Files::ReadText(file);
    saved = Replace(saved, "\"HasMigratedTwitchSettings\":true", "\"HasMigratedTwitchSettings\":false");
    saved = Replace(saved, "\"HasMigratedTwitchSettings\": true", "\"HasMigratedTwitchSettings\": false");
    manager().DefaultNewViewerStartingCoins = 55;
    manager().DefaultModsCanAdmin = true;
    Files::WriteText(file, saved);
    manager().Initialize();
    EXPECT_EQ(manager().GetNewViewerStartingCoins(), 55);
    EXPECT_EQ(manager().GetCoinsEarnedPerMinute(), 10);
    EXPECT_FALSE(manager().GetModsCanAdmin()) << "that was there already";
}

TEST_F(ChatTest, EmotesHavePicturesWhereThereIsAnAddress)
{
    TwitchEmoteCache& cache = chat().GetEmoteCache();
    EXPECT_EQ(cache.GetSprite("25"), nullptr);
    const std::string file = App.Settings.Saves + "/emote.png";
    Texture::Make(2, 2)->WritePng(file);
    WebServer pictures;
    pictures.Answer = [picture = Files::ReadText(file)](const WebServer::Request& request) -> std::optional<std::string>
    {
        if (request.Path == "/26/big")
            return WebServer::Says("busy", "503 Service Unavailable");
        return request.Path == "/25/big" ? WebServer::Says(picture) : WebServer::Says("no", "404 Not Found");
    };
    App.Preferences.Set("twitch.emotePictures", pictures.Address + "/{0}/big");

    std::vector<std::shared_ptr<Sprite>> loaded;
    const TwitchEmoteCache::WhenLoaded keep([&](const std::shared_ptr<Sprite>& sprite) { loaded.push_back(sprite); });
    const std::shared_ptr<Sprite> sign = cache.GetSprite("25", keep);
    ASSERT_TRUE(sign && sign->Picture);
    EXPECT_EQ(cache.GetSprite("25", keep), sign);
    cache.GetSprite("../25/big?", keep);
    ASSERT_TRUE(until([&] { return pictures.Serve(), loaded.size() == 2 && !cache.GetSprite("../25/big?"); }));
    EXPECT_EQ(loaded[0]->Picture->Width(), 2);
    EXPECT_EQ(cache.GetSprite("25", keep), loaded[1]);
    EXPECT_EQ(loaded.size(), 2u);
    EXPECT_EQ(pictures.Requests.size(), 2u);

    // If the server could not answer, the next viewer who posts the emote asks again.
    for (const size_t requests : {3, 4})
    {
        ASSERT_TRUE(
            until([&] { return pictures.Serve(), cache.GetSprite("26"), pictures.Requests.size() == requests; }));
    }
}

TEST_F(ChatTest, ARealServerCarriesItBothWays)
{
    const ChatServer server;
    App.Preferences.Set("twitch.chat", server.Url());
    logIn("oauth:wrong");
    logIn();
    EXPECT_EQ(Outcomes, (std::vector<std::string>{"INVALID AUTH TOKEN", "in"})) << Log;
    ChatViewer viewer(server.Address, "Bo", "ida");
    viewer.Say("hello");
    ASSERT_TRUE(until([&] { return viewer.Serve(), !Said.empty(); }));
    EXPECT_EQ(Said[0].UserName + ": " + Said[0].PlainText, "Bo: hello");
    EXPECT_EQ(Joined, std::vector<std::string>{"Bo ida"});
    manager().EnqueueChatMessage("and you");
    EXPECT_TRUE(until([&] { return viewer.Serve(), viewer.HasHeard("and you"); }));
}

} // namespace tarnwick
