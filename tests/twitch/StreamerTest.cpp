#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "tests/support/Await.h"
#include "tests/support/ChatServer.h"
#include "tests/support/game/MenusApp.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchLoginFailureReason.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/twitch/TwitchSetupScreen.h"
#include <gtest/gtest.h>
#include <random>

namespace tarnwick
{

namespace
{
struct StreamerByHand : testing::TestWithParam<Hand>
{
    MenusApp Game{GetParam()};
    ChatServerByHand There;

    StreamerByHand() { Game.Preferences.Set("twitch.chat", There.Url); }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    bool until(const std::function<bool()>& condition)
    {
        return Await(condition, [this] { There.Serve(), Game.Frames(); });
    }
    void choose(std::string_view path)
    {
        ASSERT_TRUE(Game.Choose(path)) << path;
        Game.Frames(3);
    }
    static TextInput& input(std::string_view path) { return *MenusApp::Element(path).Find<TextInput>(); }
    void openLogin()
    {
        choose("Front/Play");
        choose("Singleplayer/Twitch Mode");
    }
    void logIn()
    {
        input("Login/User").SetText("Ida");
        input("Login/Token").SetText(RightToken);
        choose("Login/Go");
        ASSERT_TRUE(until([&] { return Game.Shows("TwitchSetup/Settings"); }));
        Game.Frames(10);
    }
};
struct StreamerAttacked : StreamerByHand
{
};
} // namespace

TEST_P(StreamerByHand, GoesFromTheTitleScreenIntoTheFightAndBack)
{
    openLogin();
    EXPECT_FALSE(Game.Shows("Login/Failure"));
    Game.Get<Input>().Type(" Id a");
    Game.Frames(2);
    EXPECT_EQ(input("Login/User").Text(), GetParam() == Hand::Pad ? "" : "Ida") << "he can type at once";
    choose("Login/Go");
    EXPECT_TRUE(Game.Shows("Login/Failure"));
    Game.Get<Input>().Type("oauth");
    Game.Frames(2);
    EXPECT_EQ(input("Login/Token").Text(), GetParam() == Hand::Pad ? "" : "oauth") << "and can mend it at once";
    choose("TwitchSetup/Back");
    EXPECT_TRUE(Game.Shows("Singleplayer/Twitch Mode"));
    Game.Get<Interface>().Select(&Game.Element("Singleplayer/Twitch Mode"));
    Game.Strike(Key::Return);
    EXPECT_TRUE(Game.Shows("Login/Go"));
    EXPECT_FALSE(Game.Shows("Login/Failure")) << "that key has pressed the card";
    logIn();
    EXPECT_EQ(Game.Preferences.Text("username"), "Ida") << "as it was typed";
    Game.Preferences.Flush();
    EXPECT_EQ(Files::ReadText(Game.Settings.Saves + "/preferences").find("right"), std::string::npos);
    EXPECT_EQ(Game.Element("TwitchSetup/User name").Find<Label>()->Text, "ida");
    choose("TwitchSetup/Moderators/Control");
    EXPECT_TRUE(TwitchManager::Instance()->GetModsCanAdmin());
    Game.Element("First coins/Control").Find<Slider>()->SetValue(250);
    EXPECT_EQ(Game.Element("First coins/Number").Find<Label>()->Text, "250");
    EXPECT_EQ(TwitchManager::Instance()->GetNewViewerStartingCoins(), 100) << "not before it starts";

    choose("TwitchSetup/Limits");
    Game.Element("TwitchEnemySettingsMenu/First/Control").Find<Slider>()->SetValue(15);
    choose("TwitchEnemySettingsMenu/Back");
    EXPECT_EQ(Game.Element("At first/Number").Find<Label>()->Text, "15") << "both pages show the same number";

    GlobalEventManager::Instance()->Dispatch(GlobalEvents::TwitchLoginFailed, {"a", "b"});
    Game.Frames(3);
    EXPECT_TRUE(Game.Shows("Login/Failure") && !Game.Shows("TwitchSetup/Settings")) << "he would play without viewers";
    logIn();
    choose("TwitchSetup/Log out");
    EXPECT_TRUE(Game.Shows("Login/Go"));
    EXPECT_FALSE(TwitchManager::Instance()->IsConnected());
    choose("Login/Keep/Control");
    logIn();
    EXPECT_EQ(Game.Preferences.Text("username"), "");
    choose("TwitchSetup/Log out");
    EXPECT_EQ(input("Login/User").Text() + input("Login/Token").Text(), "");
    logIn();
    choose("TwitchSetup/Start");
    EXPECT_TRUE(GameModeManager::IsTwitchMode());
    EXPECT_TRUE(until([&] { return !Game.Shows("TitleScreenUI"); }));

    There.Say("@bits=30;emotes=25:8-12 :bo!bo@test PRIVMSG #ida :Cheer30 Kappa");
    EXPECT_TRUE(until([] { return GameDataManager::Instance()->GetTwitchCheerPoolBits() == 30; }));

    EXPECT_FALSE(Game.Shows("TwitchRoundSpawnInfo/Trouble"));
    There.HangUp();
    EXPECT_TRUE(until([&] { return Game.Shows("TwitchRoundSpawnInfo/Trouble"); }))
        << "he wonders where his viewers are";
    EXPECT_TRUE(until([&] { return !Game.Shows("TwitchRoundSpawnInfo/Trouble"); }));
}

INSTANTIATE_TEST_SUITE_P(All, StreamerByHand, testing::Values(Hand::Mouse, Hand::Finger, Hand::Pad));
INSTANTIATE_TEST_SUITE_P(All, StreamerAttacked, testing::Values(Hand::Mouse));

/// Sends hostile lines to the streamer's whole game, through a real socket.
TEST_P(StreamerAttacked, HostileLinesNeitherBreakAnythingNorMakeCoins)
{
    openLogin();
    logIn();
    Game.Element("Income/Control").Find<Slider>()->SetValue(0);
    choose("TwitchSetup/Start");

    std::mt19937 dice(1);
    const auto pick = [&](const auto& list) { return std::string(list[dice() % std::size(list)]); };
    static constexpr const char* commands[] = {
        "!coins",       "!givecoins", "!setcoins", "!spawn",  "!spawnally", "!clone", "!bet", "!betkiller",
        "!betgameover", "!commands",  "!enemies",  "!SPAWN ", "!",          "",       "a",    "!givecoins ida"};
    static constexpr const char* words[] = {"-5",           "-2147483648", "2147483647", "99999999999999999999",
                                            "0x7fffffff",   "1e9",         "NaN",        "sword1",
                                            "emperor1",     "bronze",      "arena",      "<size=900>",
                                            "<color=#",     "{0}{1}",      "%s%n",       "\xFF\xFE\x80",
                                            "\xED\xA0\x80", "\x01\x02",    "armor",      "  ",
                                            "../../x"};
    static constexpr const char* tags[] = {"",
                                           "@bits=-1 ",
                                           "@bits=99999999999 ",
                                           "@emotes=25:0-99999,-1--5/:/,;badges=;;;= ",
                                           "@display-name=<size=900>;color=#GGGGGG ",
                                           "@mod=;display-name=\\",
                                           "@"};
    static constexpr const char* frames[] = {":{0}!x@y PRIVMSG #ida :{1}\r\n",
                                             ":{0}!x@y PRIVMSG #ida :{1}\r\n",
                                             ":{0}!x@y PRIVMSG #ida :{1}\r\n",
                                             ":{0} PRIVMSG #ida {1}\n",
                                             ":{0}!x@y JOIN #ida\r\n",
                                             ":{0}!x@y PRIVMSG :{1}\r\n",
                                             "PRIVMSG\r\n",
                                             ": :\r\n",
                                             "{1}"}; // a line that never ends
    constexpr int count = 100'000, atOnce = 2'000;
    for (int sent = 0; sent < count; sent += atOnce)
    {
        std::string lines;
        for (int i = 0; i < atOnce; ++i)
            lines += pick(tags) + Format(pick(frames), "v" + ToText(static_cast<int>(dice() % 500)),
                                         pick(commands) + " " + pick(words) + " " + pick(words));
        There.SayRaw(lines);
        for (int frame = 0; frame < atOnce / 100; ++frame)
            There.Serve(), Game.Frames();
    }
    There.Say("\r\nPING :last");
    EXPECT_TRUE(until([&] { return std::ranges::count(There.Heard, "PONG :last") > 0; }));
    EXPECT_TRUE(TwitchManager::Instance()->IsConnected());
    const TwitchCurrencyManager& coins = *TwitchCurrencyManager::Instance();
    int known = 0;
    for (int viewer = 0; viewer < 500; ++viewer)
    {
        known += coins.HasWatcherWithName("v" + ToText(viewer));
        const int has = coins.GetNumCoins("v" + ToText(viewer));
        EXPECT_TRUE(has >= 0 && has <= 101) << viewer << " has " << has; // the first frame pays one coin
    }
    EXPECT_EQ(known, 500) << "they have been heard";
    for (const std::string& line : There.Heard)
        EXPECT_TRUE(line.size() <= 510 && (line.starts_with("PRIVMSG #ida :") || line.starts_with("PONG ") ||
                                           line.find(' ') != std::string::npos))
            << line;
}

} // namespace tarnwick
