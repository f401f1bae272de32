#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/SaveFolder.h"
#include "engine/base/Files.h"
#include "tests/support/WebServerByHand.h"
#include "tests/support/game/StreamApp.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCommandDocsManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Words = std::vector<std::string>;

TwitchCurrencyManager& coins() { return *TwitchCurrencyManager::Instance(); }

std::map<std::string, std::string> savedFiles()
{
    SaveFolder::Get().WaitForAll();
    std::map<std::string, std::string> files;
    for (const char* name : {"TwitchWatcherData.json", "KillerBets.json", "TierBets.json"})
        files[name] = Files::ReadText(App::Current().Settings.Saves + "/" + name);
    return files;
}
} // namespace

TEST(Coins, AreEarnedByThoseWhoAreThere)
{
    StreamApp app({}, 10);
    coins().SecondsBeforeActiveWatcherTimeout = 93;
    app.Say("Bo", "hi");
    EXPECT_EQ(coins().GetNumCoins("BO"), 100);
    EXPECT_EQ(coins().GetNumCoins("nobody"), 0);
    app.RunFor(60);
    EXPECT_EQ(coins().GetNumCoins("bo"), 110);
    app.RunFor(60);
    EXPECT_EQ(coins().GetNumCoins("bo"), 115);
    EXPECT_TRUE(coins().GetActiveWatchers().empty());
    app.Say("bO", "back");
    EXPECT_EQ(coins().GetActiveWatchers().size(), 1u);
    EXPECT_EQ(app.Errors, Words());
}

TEST(Coins, AreHandedOutByTheStreamer)
{
    StreamApp app;
    app.Say("Bo", "hi"), app.Say("$type", "hi"), app.Say("", "hi");
    const struct
    {
        const char *Who, *What;
        Words Answers;
        int CoinsOfBo;
        bool IsMod = false;
    } cases[] = {
        {"Bo", "!coins?", {"Bo - You have 100 Zindle Coins!"}, 100},
        {"Bo", "!Coins", {}, 100},
        {"Bo", "!givecoins 5", {"bo - You can't use that command. Kappa"}, 100},
        {"Mo", "!setcoins 5", {"mo - You can't use that command. Kappa"}, 100, true},
        {"Ida", "!givecoins 5", {"Everyone got 5 Zindle Coins!!! KappaWealth KappaWealth KappaWealth"}, 105},
        {"ida", "!givecoins BO 5", {"BO now has 110 Coins!!! KappaWealth"}, 110},
        {"ida", "!setcoins @Bo 110", {"Bo now has 110 Coins. Kappa"}, 110},
        {"ida", "!givecoins @110", {}, 110},
        {"ida", "!givecoins  5", {"No such watcher: "}, 110},
        {"ida", "!givecoins <b> 5", {"No such watcher: "}, 110},
        {"ida", "!givecoins bo 0", {}, 110},
        {"ida", "!givecoins -5", {}, 110},
        {"ida", "!givecoins 5000000000", {}, 110},
        {"ida", "!givecoins bo 5 5", {}, 110},
        {"ida", "!givecoins", {}, 110},
        {"ida", "!givecoins bo 2147483647", {"bo now has 2147483647 Coins!!! KappaWealth"}, 2147483647},
        {"ida", "!setcoins -1", {}, 2147483647},
        {"ida", "!setcoins 0", {"Everyone now has 0 Zindle Coins. Kappa"}, 0},
        {"ida", "!setcoins bo 7", {"bo now has 7 Coins. Kappa"}, 7},
        {"ida", "!setcoins jo 7", {"No such watcher: jo"}, 7},
    };
    for (const auto& one : cases)
    {
        EXPECT_EQ(app.Say(one.Who, one.What, one.IsMod), one.Answers) << one.What;
        EXPECT_EQ(coins().GetNumCoins("bo"), one.CoinsOfBo) << one.What;
    }
    TwitchChatClient::Instance()->Deliver({.UserName = "ida", .PlainText = "!setcoins 0", .IsToViewer = true});
    EXPECT_EQ(app.Answers(), Words{TwitchCommandDocsManager::Instance()->GetAdminCommandsString()})
        << "an answer to one viewer may be meant for that viewer";
    EXPECT_EQ(coins().GetNumCoins("bo"), 7);
    TwitchManager::Instance()->SetModsCanAdmin(true);
    EXPECT_EQ(app.Say("Mo", "!setcoins 5", true), Words{"Everyone now has 5 Zindle Coins. Kappa"});
    EXPECT_EQ(app.Errors, Words());
}

TEST(Coins, AreReportedTogetherWhenTheChatIsBusy)
{
    StreamApp app;
    TwitchChatThrottlingManager& throttle = *TwitchChatThrottlingManager::Instance();
    throttle.ThresholdForHighTrafficMode = 0;
    app.Say("Bo", "!coins"), app.Say("Bo", "!coins");
    ASSERT_TRUE(throttle.IsHighTrafficMode());
    coins().CoinUpdateMessageSizeLimit = 70;
    app.RunFor(16);
    app.Answers();
    app.Say("Bo", "!coins"); // answered at once; the next ones have to wait
    for (const char* name : {"Bo", "Jo", "Bo", "Mo"})
        EXPECT_EQ(app.Say(name, "!coins"), Words()) << name;
    app.RunFor(15);
    EXPECT_EQ(app.Answers(), (Words{"KappaWealth Zindle Coins Update (!coins): Bo has 100, Jo has 100",
                                    "KappaWealth Zindle Coins Update (!coins): Mo has 100"}));
}

TEST(Coins, AreNeitherMadeNorLostByWhatStrangersWrite)
{
    static constexpr const char* names[] = {"Bo",       "bO",     "",       "$type", "<size=99>",
                                            "\xFF\xC3", "李小龙", "a\"b\\", "ÄÖ",    "äö"};
    static constexpr const char* words[] = {"!bet",        "!betkiller",  "!BETGAMEOVER",
                                            "!coins",      "!givecoins",  "!setcoins",
                                            "sword1",      "arena",       "gold",
                                            "Gold,Silver", "none",        "7",
                                            "-7",          "+7",          "1e3",
                                            "2147483648",  "-2147483648", "99999999999999999999",
                                            "0x7F",        "٣",           "\xFF",
                                            "<color=red>", "\"},{",       " ",
                                            "\t",          "{0}",         "%n"};
    std::map<std::string, std::string> files;
    const auto sum = []
    {
        int64_t all = 0;
        for (const char* name : {"bo", "$type", "<size=99>", "\xEF\xBF\xBD\xEF\xBF\xBD", "李小龙", "a\"b\\", "äö"})
            all += coins().GetNumCoins(name);
        for (const auto& staked : {TwitchBettingManager::Instance()->GetKillerBetAmounts(),
                                   TwitchBettingManager::Instance()->GetGameOverBetAmounts()})
            for (const TwitchBetAlternative& one : staked)
                all += one.BetAmount;
        return all;
    };
    {
        StreamApp app;
        Random chance(7);
        for (int i = 0; i < 20'000; ++i)
        {
            std::string text = words[chance.Int(0, 6)];
            for (int count = chance.Int(0, 4); count > 0; --count)
                text += (chance.Int(0, 9) ? " " : "") + std::string(chance.Pick(words));
            const char* name = chance.Pick(names);
            TwitchChatClient::Instance()->Deliver({.UserName = name, .PlainText = text});
            if (i % 100 == 0)
                app.Frames();
        }
        EXPECT_EQ(sum(), 600);
        EXPECT_LT(coins().GetNumCoins("bo"), 100) << "some of it makes sense";
        EXPECT_EQ(app.Errors, Words());
        DispatchEvent(GlobalEvents::ExitGame);
        files = savedFiles();
    }
    StreamApp app(files);
    EXPECT_EQ(sum(), 600);
    EXPECT_EQ(app.Errors, Words());
}

TEST(Coins, AndBetsOutlastAProgramThatIsKilled)
{
    std::map<std::string, std::string> files;
    {
        StreamApp app;
        app.Say("Bo", "!bet sword1 30");
        app.RunFor(1);
        files = savedFiles(); // both at the same time, otherwise the viewer could keep both the stake and the coins
        EXPECT_NE(files["TwitchWatcherData.json"].find(R"("bo":{"$type":"TwitchWatcherInfo, Tarnwick","Coins":70})"),
                  std::string::npos);
        EXPECT_NE(files["KillerBets.json"].find(R"({"$type":"TwitchBet, Tarnwick","UserName":"Bo","BetAmount":30})"),
                  std::string::npos);
    }
    StreamApp app(files);
    EXPECT_EQ(coins().GetNumCoins("bo"), 70);
    EXPECT_EQ(TwitchBettingManager::Instance()->GetKillerBetAmounts().at(0).BetAmount, 30);
    app.Say("Bo", "!bet gold 20");
    DispatchEvent(GlobalEvents::ExitingToMainMenu);
    files = savedFiles();
    EXPECT_NE(files["TwitchWatcherData.json"].find("\"Coins\":50}"), std::string::npos);
    EXPECT_EQ(app.Say("Bo", "!coins"), Words()) << "the game is over";
    coins().IncreaseCoinsForActiveWatchers(5);
    coins().SetCoinsForAllKnownWatchers(5);
    EXPECT_EQ(savedFiles(), files);
    EXPECT_EQ(app.Errors, Words());
}

TEST(Coins, GoToWhoeverIsListedInTheChat)
{
    StreamApp app;
    WebServerByHand list;
    app.Preferences.Set("twitch.chatters", list.Address);
    coins().SecondsBetweenTwitchUpdates = 1;
    app.RunFor(59); // the next request follows a minute after the first
    const auto ask = [&](const std::string& status, const std::string& answer)
    {
        list.Request.clear();
        ASSERT_TRUE(
            app.RunUntil([&] { return usleep(1000), list.Answer(status, answer), !list.Request.empty(); }, 100));
        for (int i = 0; i < 50; ++i)
            usleep(1000), app.Frames();
    };
    ask("500 Oh", "");
    ask("200 OK", R"({"chatters":["bo"]})");
    app.Errors.clear();
    EXPECT_TRUE(coins().GetActiveWatchers().empty());
    ask("200 OK", R"({"_links":{},"chatter_count":3,"chatters":{"moderators":["Mo"],"viewers":["bo","mo",""]}})");
    EXPECT_TRUE(list.Request.starts_with("GET /group/user/ida/chatters ")) << list.Request;
    EXPECT_TRUE(app.RunUntil([&] { return usleep(1000), coins().HasWatcherWithName("mo"); }, 50));
    EXPECT_TRUE(coins().HasWatcherWithName("Bo"));
    EXPECT_EQ(coins().GetActiveWatchers().size(), 2u);
}

} // namespace tarnwick
