#include "ai/EnemyFactory.h"
#include "engine/base/Text.h"
#include "robot/character/Character.h"
#include "tests/support/Await.h"
#include "tests/support/WebServer.h"
#include "tests/support/game/GameApp.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A streamer whose extension has a small backend.
class ExtensionTest : public testing::Test
{
public:
    GameApp App;
    WebServer There;
    /// The backend's next answer, as a list of changes.
    std::string News;
    bool IsUp = true;
    /// It only answers a Read when there is news.
    bool IsPatient = false;
    /// What it answers when the game tells it something.
    std::string Thanks = WebServer::Says("{}");
    /// The latest data that the game has sent, by path.
    std::map<std::string, std::string> Told;
    std::vector<std::string> Commands, Replies;

    ExtensionTest()
    {
        App.Preferences.Set("twitch.extension", There.Address);
        There.Answer = [this](const WebServer::Request& request) { return answer(request); };
        TwitchChatClient::Instance()->AddChatMessageListener(Callback<const ChatMessage&>(
            [this](const ChatMessage& message) { Commands.push_back(message.UserName + ": " + message.PlainText); }));
    }
    static TwitchExtensionManager& bridge() { return *TwitchExtensionManager::Instance(); }
    bool until(const std::function<bool()>& condition)
    {
        return Await(condition, [this] { There.Serve(), App.Frame(1.0 / 60); });
    }
    void connect()
    {
        bool isConnected = false;
        bridge().ConnectToFirebase(Callback<>([&] { isConnected = true; }), {});
        ASSERT_TRUE(until([&] { return isConnected; }));
    }
    void say(const std::string& changes)
    {
        News = changes;
        ASSERT_TRUE(until([&] { return News.empty(); }));
        serve(20);
    }
    void serve(int frames)
    {
        until([&] { return --frames < 0; });
    }

private:
    std::optional<std::string> answer(const WebServer::Request& request)
    {
        if (request.Path == "/Read" && IsPatient && News.empty())
            return std::nullopt;
        if (!IsUp)
            return WebServer::Says("", "503 Oh");
        if (request.Path == "/Register")
            return WebServer::Says(R"({"success":true,"twitchID":"7","twitchUsername":"host"})");
        if (request.Path == "/Read")
            return WebServer::Says(R"({"last":"here","changes":[)" + std::exchange(News, "") + "]}");
        const Node said = ParseJson(request.Body);
        for (const Node& change : said.Find("changes")->Items())
        {
            const std::string path = change.Find("path")->Text(), data = WriteJson(*change.Find("data"));
            Told[path] = data;
            if (path == "responses")
                Replies.push_back(data);
        }
        return Thanks;
    }
};

std::string request(const std::string& fields) { return R"({"path":"requests/1","data":{)" + fields + "}}"; }
} // namespace

TEST_F(ExtensionTest, WhatViewersPressBecomesWhatTheyCouldHaveTyped)
{
    connect();
    const std::pair<std::string, std::string> cases[] = {
        {R"("messageType":"spawnEnemy","username":"Ann","time":1,"enemyType":"sword","rider":"","hasArmor":true)",
         "Ann: !spawn sword armor"},
        {R"("messageType":"spawnEnemy","username":"Ann","enemyType":"walker","isAlly":true,"rider":"bow")",
         "Ann: !spawnally walker bow"},
        {R"("messageType":"killerBet","username":"Ann","enemyType":"bow","betAmount":250)", "Ann: !betkiller bow 250"},
        {R"("messageType":"gameOverBet","username":"Ann","tier":"Gold","betAmount":1000)",
         "Ann: !betgameover Gold 1000"},
        {R"("messageType":"clone","username":"Ann")", "Ann: !clone"},
        // Invalid messages have no effect, and do not block any others.
        {R"("messageType":"spawnEnemy","enemyType":"sword")", ""},
        {R"("messageType":"spawnEnemy","username":"Ann","enemyType":[1])", ""},
        {R"("messageType":"dance","username":"Ann")", ""},
        {R"("messageType":7)", ""}};
    std::string all;
    std::vector<std::string> wanted;
    for (const auto& [fields, command] : cases)
    {
        all += request(fields) + ",";
        if (!command.empty())
            wanted.push_back(command);
    }
    say(all + R"({"path":"requests","data":{"a":{"messageType":"clone","username":"Bo"},"b":7}},{"path":"?"})");
    wanted.emplace_back("Bo: !clone");
    EXPECT_EQ(Commands, wanted);
    EXPECT_EQ(App.Errors, std::vector<std::string>());
}

TEST_F(ExtensionTest, RepliesGoWhereTheQuestionCameFrom)
{
    connect();
    TwitchChatClient::Instance()->AddChatMessageListener(Callback<const ChatMessage&>(
        [](const ChatMessage& message)
        {
            ASSERT_TRUE(bridge().IsProcessingExtensionMessage());
            bridge().SendTwitchActionResponse("for " + message.UserName);
            if (message.UserName == "Bo")
                throw std::runtime_error("Bo");
        }));
    for (const std::string name : {"Ann", "Bo", "Cy"})
    {
        say(request(R"("messageType":"clone","username":")" + name + '"'));
        EXPECT_FALSE(bridge().IsProcessingExtensionMessage()) << name;
    }
    ASSERT_TRUE(until([&] { return Replies.size() == 3; }));
    EXPECT_EQ(Replies[1], R"({"username":"Bo","messageType":"clone","message":"for Bo"})");
    EXPECT_EQ(App.Errors.size(), 1u);
}

TEST_F(ExtensionTest, BitsBelongToTheNameInAnyCase)
{
    connect();
    say(R"({"path":"bits/AnN","data":5},{"path":"bits/ann","data":3},{"path":"bits/","data":9},{"path":"bits/bo","data":"x"})");
    EXPECT_EQ(bridge().GetPlayerBits("ANN"), 3);
    EXPECT_EQ(bridge().GetAllQueuedBits().size(), 1u);
    EXPECT_EQ(bridge().GetPlayerBits("bo"), 0);
    bridge().ConnectToFirebase({}, {});
    EXPECT_EQ(bridge().GetPlayerBits("ann"), 3);
    TwitchManager::Instance()->LogIn("another streamer", "oauth:right");
    bridge().ConnectToFirebase({}, {});
    EXPECT_EQ(bridge().GetPlayerBits("ann"), 0) << "she gave them in the first one's channel";
}

TEST_F(ExtensionTest, TheFirstOfTheQueueAreShownAndEachViewerHisPlace)
{
    connect();
    say(R"({"path":"viewers/Viewer6","data":true})");
    Character& kind = App.World.CreateTemplate("Sword").Add<Character>();
    kind.SpawnID = "sword";
    std::vector<TwitchSpawnRequest> queue;
    for (int i = 0; i < 8; ++i)
    {
        queue.push_back(std::make_shared<TwitchSpawnRequestData>());
        queue.back()->UserName = "viewer" + std::to_string(i);
        queue.back()->EnemyTemplate = kind;
    }
    bridge().UpdateSpawnQueue(queue);
    ASSERT_TRUE(until([&] { return Told.contains("spawns/viewer6"); }));
    EXPECT_TRUE(Told["spawns/viewer6"].starts_with(R"({"queuePosition":7,"enemySpawnInfo":{"username":"viewer6")"));
    const Node info = ParseJson(Told["gameInfo"]), &preview = *info.Find("spawnQueuePreview");
    EXPECT_EQ(preview.Find("queuedEnemies")->Items().size(), 5u);
    EXPECT_EQ(preview.Find("numEnemiesInQueue")->Whole(), 8);
    bridge().MarkEnemySpawned("Viewer6");
    EXPECT_TRUE(until([&] { return Told["spawns/viewer6"] == "null"; }));

    // When a robot arrives, the viewer's next one may be waiting already.
    TwitchEnemySpawnManager::Instance()->EnqueueEnemy(queue[6]);
    ASSERT_TRUE(until([&] { return Told["spawns/viewer6"].starts_with(R"({"queuePosition":1,)"); }));
    bridge().MarkEnemySpawned("Viewer6");
    bridge().DispatchCoinUpdate("Viewer6", 5);
    ASSERT_TRUE(until([&] { return Told["coins/viewer6"] == "5"; }));
    EXPECT_NE(Told["spawns/viewer6"], "null");

    // The end of a run clears the queue, even if the queue has not been sent yet.
    bridge().UpdateSpawnQueue(queue);
    bridge().ClearRound();
    serve(60);
    EXPECT_EQ(ParseJson(Told["gameInfo"]).Find("spawnQueuePreview")->Find("numEnemiesInQueue")->Whole(), 0);
    EXPECT_EQ(Told["spawns/viewer6"], "null");
}

TEST_F(ExtensionTest, WhoeverComesBeforeTheShowHasHisCoinsWhenItBegins)
{
    connect();
    say(R"({"path":"viewers/Ann","data":true})");
    App.SetMode(GameMode::Twitch);
    TwitchCurrencyManager::Instance()->Initialize();
    bridge().DispatchInitialData();
    EXPECT_TRUE(until([&] { return Told.contains("coins/ann"); }));
    EXPECT_GE(ToInt(Told["coins/ann"]), TwitchManager::Instance()->GetNewViewerStartingCoins());
}

TEST_F(ExtensionTest, NoFrameReadsAllRobotsForThePriceList)
{
    connect();
    bridge().DispatchInitialData();
    EXPECT_TRUE(EnemyFactory::Instance()->IsReadingInBackground());
    ASSERT_TRUE(until([&] { return Told["gameInfo"].find("sword1") != std::string::npos; }));
    const Node info = ParseJson(Told["gameInfo"]);
    EXPECT_TRUE(info.Find("gameIsConnectedAndStarted")->Bool());
    EXPECT_GT(info.Find("spawnCoinCosts")->Find("sword1")->Whole(), 0);
}

TEST_F(ExtensionTest, WithoutItTheChatGoesOnAndLaterItComesBack)
{
    IsUp = false;
    int failures = 0;
    bridge().ConnectToFirebase({}, Callback<>([&] { ++failures; }));
    ASSERT_TRUE(until([&] { return failures > 0; }));
    TwitchChatClient::Instance()->Deliver({.UserName = "Ann", .PlainText = "!coins"});
    EXPECT_EQ(Commands.size(), 1u);
    IsUp = true;
    say(request(R"("messageType":"clone","username":"Bo")"));
    EXPECT_EQ(Commands.back(), "Bo: !clone");
    EXPECT_EQ(failures, 1);

    // Anything that could not be sent is sent again, in its latest version, even if a Read outlasts the failure.
    for (const bool isPatient : {false, true})
    {
        IsPatient = isPatient;
        serve(60);
        IsUp = false;
        bridge().DispatchCoinUpdate("Ann", 5);
        bridge().SendTwitchActionResponse("You have to wait");
        serve(150);
        bridge().DispatchCoinUpdate("Ann", 6);
        IsUp = true;
        EXPECT_TRUE(until([&] { return Told["coins/ann"] == "6"; }));
        EXPECT_EQ(Replies.size(), 1u);
        Replies.clear();
        Told.clear();
    }
    // Whatever has not been sent again yet is sent at the end.
    IsUp = false;
    There.Requests.clear();
    bridge().SendTwitchActionResponse("Bye");
    ASSERT_TRUE(until([&] { return !There.Requests.empty() && There.Requests.back().Path == "/Register"; }));
    IsUp = true;
    bridge().Disconnect();
    EXPECT_TRUE(
        until([&] { return Told["gameInfo"].find(R"("gameIsConnectedAndStarted":false)") != std::string::npos; }));
    EXPECT_EQ(Replies.size(), 1u);
}

TEST_F(ExtensionTest, NothingIsToldForEver)
{
    connect();
    const std::pair<std::string, size_t> cases[] = {{WebServer::Says("{}", "404 Not Found"), 2},
                                                    {"HTTP/1.1 204 No Content\r\nConnection: close\r\n\r\n", 1},
                                                    {WebServer::Says("OK"), 1}};
    for (const auto& [thanks, times] : cases)
    {
        Thanks = thanks;
        Replies.clear();
        bridge().SendTwitchActionResponse("You have to wait");
        ASSERT_TRUE(until([&] { return Replies.size() == times; }));
        serve(300);
        EXPECT_EQ(Replies.size(), times) << thanks;
    }
}

} // namespace tarnwick
