#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Files.h"
#include "engine/session/EnetTransport.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/BattleRoyaleManager.h"
#include "modes/MatchLeader.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/MatchEvents.h"
#include "online/GameModeExtensions.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "online/matchmaking/QuickJoinMatchFinder.h"
#include "online/matchmaking/RegionPinger.h"
#include "tests/support/Await.h"
#include "tests/support/MemberOf.h"
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace tarnwick
{

namespace
{
using SearchStep = MultiplayerConnectionState;

/// A player at the title screen who searches for a match, and a match server that can be found.
class MatchmakingTest : public testing::Test
{
protected:
    GameApp MatchServer;
    MenusApp Game;
    BackendOfTest There;
    /// The response to a request for a new game, in all regions.
    std::string NewGame = R"({"Status":"Complete","LobbyID":"L1","Ticket":"once","ServerIPV4Address":"127.0.0.1"})";

    MatchmakingTest()
    {
        There.LetIn();
        There.Answers["GetSessionList"] = R"({"Sessions":[]})";
        useRegions({"EUWest", "Japan"}, "Japan");
        There.Server.Answer =
            [this, before = There.Server.Answer](const WebServer::Request& request) -> std::optional<std::string>
        {
            if (request.Head.starts_with("GET") && !There.Files.contains(request.Path))
                return WebServer::Says("");
            if (request.Path == "/Matchmake" && !There.Answers.contains("Matchmake"))
            {
                There.Calls.emplace_back("Matchmake", ParseJson(request.Body));
                const bool startsNew = MemberOf(There.Calls.back().second, "StartNewIfNoneFound").Bool();
                return WebServer::Says(startsNew ? NewGame : R"({"Status":"GameNotFound"})");
            }
            return before(request);
        };
        Backend::Call("LoginWithSteam", Node::MakeRecord());
        EXPECT_TRUE(until([] { return Backend::IsLoggedIn(); }));
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    void useRegions(const std::vector<std::string>& names, const std::string& open)
    {
        std::string list;
        for (const std::string& name : names)
            list += std::string(list.empty() ? "" : ",") + R"({"Region":")" + name + R"(","Available":)" +
                    (name == open ? "true" : "false") + R"(,"PingAddress":")" + There.Server.Address + R"(/"})";
        There.Answers["GetGameServerRegions"] = R"({"Regions":[)" + list + "]}";
    }
    /// From now on, the match server can be found with that id.
    void listen(const std::string& lobbyID)
    {
        App::Entered server(MatchServer);
        auto transport = EnetTransport::Server("127.0.0.1:0");
        const EnetTransport* opened = transport.get();
        TheSession().StartServer(std::move(transport), lobbyID);
        MatchServer.Frames(2);
        There.Answers["GetSessionList"] = R"({"Sessions":[{"HostName":")" + lobbyID + R"(","Address":"127.0.0.1:)" +
                                          std::to_string(opened->Port()) + R"("}]})";
    }
    /// The server makes the player at the screen the host of its match.
    void makeHost()
    {
        MultiplayerLoginManager::Instance()->OnLoggedIn("ada");
        App::Entered server(MatchServer);
        PlayerInfoState& player =
            *TheSession().Instantiate(EntityTemplateTable::PlayerInfoState).Find<MultiplayerPlayerInfoState>()->State();
        player.PlayFabID = "ada";
        player.IsHost = true;
    }
    /// Also runs the server.
    bool untilBoth(const std::function<bool()>& condition)
    {
        return until(
            [&]
            {
                App::Entered server(MatchServer);
                MatchServer.Frames();
                App::Entered game(Game);
                return condition();
            });
    }
    static MultiplayerMatchmakingManager& matchmaking() { return *MultiplayerMatchmakingManager::Instance(); }
    bool until(const std::function<bool()>& condition)
    {
        return There.ServeUntil(Game,
                                [&]
                                {
                                    // Threads measure the pings. The game's clock must not run ahead of them.
                                    if (matchmaking().Find<RegionPinger>())
                                        std::this_thread::sleep_for(std::chrono::milliseconds(16));
                                    return condition();
                                });
    }
    bool untilStep(SearchStep step)
    {
        return until([step] { return matchmaking().GetConnectionState() == step; });
    }
    /// Lets this many seconds of the search pass, while the backend does not respond.
    void wait(double seconds)
    {
        Game.Time.FixedFrame = 0.25f;
        for (double passed = 0; passed < seconds; passed += 0.25)
            Game.Frame(0.25);
        Game.Time.FixedFrame = 1.0f / 60;
    }
    /// Returns the regions that were asked in the latest search, and whether each of them was allowed to start a
    /// server.
    std::vector<std::string> regionsAsked() const
    {
        std::vector<std::string> asked;
        for (const auto& [operation, fields] : There.Calls)
            if (operation == "Matchmake")
                asked.push_back(MemberOf(fields, "Region").Text() +
                                (MemberOf(fields, "StartNewIfNoneFound").Bool() ? " new" : ""));
        return asked;
    }
};

TEST_F(MatchmakingTest, GoesFromRegionToRegionStartsAServerAndJoinsIt)
{
    const double begun = Game.Time.Now;
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomEndlessCoop});
    EXPECT_TRUE(GameModeManager::IsEndlessCoop() && GameUIRoot::Instance()->MultiplayerConnectingScreen->IsOpen());
    ASSERT_TRUE(untilStep(SearchStep::Connecting));
    std::vector<std::string> asked = regionsAsked();
    ASSERT_EQ(asked.size(), 3u);
    std::sort(asked.begin(), asked.begin() + 2); // both are equally close
    EXPECT_EQ(asked, (std::vector<std::string>{"EUWest", "Japan", "Japan new"}));
    EXPECT_GE(Game.Time.Now - begun, 2 * 2.55);
    const std::string search = There.LastOf("Matchmake");
    EXPECT_NE(search.find(R"("GameMode":"EndlessCoop")"), std::string::npos);
    EXPECT_NE(search.find(R"({"Data":{"InProgress":"1"}})"), std::string::npos);
    EXPECT_NE(search.find(R"(":"Blocked"}})"), std::string::npos);

    // Its server needs a moment before it listens.
    ASSERT_TRUE(until([&] { return There.CountOf("GetSessionList") == 2; }));
    EXPECT_FALSE(TheSession().IsRunning());
    listen("L1");
    ASSERT_TRUE(untilBoth([] { return matchmaking().GetConnectionState() == SearchStep::Connected; }));
    {
        App::Entered server(MatchServer);
        const auto token =
            std::dynamic_pointer_cast<const ConnectProtocolToken>(TheSession().Connections().at(0)->JoinToken());
        EXPECT_EQ(token->MatchMakingTicket, "once");
        EXPECT_EQ(token->GameRequestType, GameRequestType::RandomEndlessCoop);
        TheSession().Leave();
        MatchServer.Frames(2);
    }
    EXPECT_TRUE(until([] { return GameUIRoot::Instance()->ServerDisconnectedScreen->IsOpen(); }));
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::None);
}

TEST_F(MatchmakingTest, HearsNothingMoreOfASearchThatHasEnded)
{
    There.Answers["Matchmake"] = NewGame;
    There.Answers["GetSessionList"] = R"({"Sessions":[{"HostName":"L1","Address":"127.0.0.1:9"}]})";
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::DuelInviteCodeJoin, .LobbyID = "L1"});
    wait(61);
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::ConnectionError);
    const std::string said = matchmaking().GetConnectionErrorMessage();
    EXPECT_FALSE(said.empty());
    There.ServeFrames(Game, 60);
    EXPECT_EQ(There.LastOf("Matchmake").find(R"("Region")"), std::string::npos) << "a friend's game has one place only";
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::ConnectionError);
    EXPECT_EQ(matchmaking().GetConnectionErrorMessage(), said);
    EXPECT_FALSE(TheSession().IsRunning());
}

TEST_F(MatchmakingTest, SaysWhatWentWrong)
{
    const struct
    {
        const char *Operation, *Says, *Message;
    } cases[] = {{"Matchmake", R"({"Error":"Unknown","ErrorMessage":"There are no free game servers"})",
                  "All games are full. Try again soon."},
                 {"Matchmake",
                  R"({"Error":"RegionNotFound","ErrorMessage":"There are no servers in the region Japan"})",
                  "There are no open servers in your region. You can choose another one in the settings."},
                 {"Matchmake", R"({"Error":"Unknown","ErrorMessage":"Game mode not found"})",
                  "Your game is older or newer than the server. Please update it."},
                 {"Matchmake", R"({"Error":"TooManyRequests","ErrorMessage":"Slow down"})",
                  "No players could be found: TooManyRequests"},
                 {"Matchmake", "<html>", "No players could be found: ConnectionError"},
                 {"GetGameServerRegions", R"({"Error":"Unknown"})", "No region can be reached."}};
    for (const auto& each : cases)
    {
        There.Refusals = {{each.Operation, {"400 Bad Request", each.Says}}};
        There.Answers["Matchmake"] = "{}";
        matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomDuel});
        ASSERT_TRUE(untilStep(SearchStep::ConnectionError)) << each.Message;
        EXPECT_EQ(matchmaking().GetConnectionErrorMessage(), each.Message);
        Game.Frames(2);
        EXPECT_TRUE(Game.Shows("MultiplayerConnectingScreen/Retry"));
        matchmaking().CancelQuickJoinMatch();
    }
    There.Refusals.clear();
    // Resolving a host name could take minutes.
    There.Answers["Matchmake"] = NewGame;
    There.Answers["GetSessionList"] = R"({"Sessions":[{"HostName":"L1","Address":"host.invalid:1"}]})";
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::DuelInviteCodeJoin, .LobbyID = "L1"});
    ASSERT_TRUE(untilStep(SearchStep::ConnectionError));
    EXPECT_EQ(matchmaking().GetConnectionErrorMessage(), "The server has no valid address.");
}

TEST_F(MatchmakingTest, GivesUpAServerThatCouldNotStartButNotWhenTheBackendHasJustRestarted)
{
    const std::pair<std::string, std::string> gone{
        "404 Not Found", R"({"Error":"GameNotFound","ErrorMessage":"This game has ended, or could not be started"})"};
    There.Answers["Matchmake"] = NewGame;
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::DuelInviteCodeJoin, .LobbyID = "L1"});
    ASSERT_TRUE(until([&] { return There.CountOf("GetSessionList") == 1; }));
    There.Refusals["GetSessionList"] = gone;
    There.ServeFrames(Game, 60 * 6);
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::Connecting);
    There.Refusals.clear();
    There.ServeFrames(Game, 60 * 2);
    There.Refusals["GetSessionList"] = gone;
    There.ServeFrames(Game, 60 * 6);
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::Connecting) << "it has known the game meanwhile";
    const double before = Game.Time.Now;
    ASSERT_TRUE(untilStep(SearchStep::ConnectionError));
    EXPECT_LT(Game.Time.Now - before, 8);
    EXPECT_EQ(matchmaking().GetConnectionErrorMessage(),
              "This match has ended, or its server could not start. Try again soon.");
}

TEST_F(MatchmakingTest, DoesNotWaitForALoginThatHasFailed)
{
    Backend::SetTicket({});
    GameVersionManager::SetFlavour(Game, BuildFlavour::Itch);
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomDuel});
    ASSERT_TRUE(untilStep(SearchStep::ConnectionError));
    EXPECT_EQ(matchmaking().GetConnectionErrorMessage(), "The game service cannot be reached.");

    There.Answers["GetCurrentGames"] = R"({"GameCount":1,"Games":[{"LobbyID":"L1","GameMode":"DuelInvite"}]})";
    int found = 0, failures = 0;
    const auto lookUp = [&]
    {
        matchmaking().FindWithInviteCode(GameRequestType::DuelInviteCodeJoin, "AB12",
                                         Callback<const GameInfo&>([&](const GameInfo&) { ++found; }),
                                         Matchmaking::OnError([&](const BackendAnswer&) { ++failures; }));
    };
    lookUp();
    EXPECT_EQ(failures, 1);
    GameVersionManager::SetFlavour(Game, BuildFlavour::Steam);
    lookUp();
    ASSERT_TRUE(until([&] { return found > 0; }));
    There.ServeFrames(Game, 30);
    EXPECT_EQ(found, 1) << "the first lookup has ended";
    EXPECT_EQ(failures, 1);
}

TEST_F(MatchmakingTest, AsksForServersOfTheVersionThatTheHostHasNamedAlsoRightAfterTheLogin)
{
    There.Answers["GetTitleData"] = R"({"Data":{"ServerVersionOverrideGlobal":"0.9"}})";
    Backend::SetTicket({});
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::DuelInviteCodeJoin, .LobbyID = "L1"});
    ASSERT_TRUE(until([&] { return There.CountOf("Matchmake") > 0; }));
    EXPECT_NE(There.LastOf("Matchmake").find(R"("BuildVersion":"0.9")"), std::string::npos);
}

TEST_F(MatchmakingTest, LastBotStandingIsPlayedInTheLevelsAsTheyAreNow)
{
    const PlayfabLevelDownloadManager& levels = *PlayfabLevelDownloadManager::Instance();
    const auto host = [&](const std::string& names, const std::string& version)
    {
        There.Answers["GetTitleData"] = R"({"Data":{"LBSStandardRotationLevels":")" + names + "\"}}";
        There.Files = {{"/Levels/Pit", version}, {"/Levels/Peak", version}};
    };
    const auto pit = [&] { return Files::ReadText(Game.Settings.Saves + "/HostedLevels/Pit.json"); };
    host("Pit", "{}");
    MultiplayerLoginManager::Instance()->AuthorizeWithPlayfab(false);
    ASSERT_TRUE(until([&] { return LevelManager::Instance()->HasBattleRoyaleLevelWithID("Pit"); }));
    ASSERT_TRUE(until([&] { return levels.HasDownloadedRequiredLevels(); }));

    host("Pit,Gone,Peak", R"({"corrected":1})");
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomDuel});
    ASSERT_TRUE(untilStep(SearchStep::Connecting));
    EXPECT_EQ(pit(), "{}") << "other modes do not need them";
    for (const bool isLoggedIn : {true, false})
    {
        matchmaking().CancelQuickJoinMatch();
        wait(61); // the earlier search no longer counts
        if (!isLoggedIn)
            Backend::SetTicket({});
        matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomBattleRoyale});
        ASSERT_TRUE(untilStep(SearchStep::PingingRegions));
        EXPECT_EQ(std::ranges::count(There.Server.Requests, "/Levels/Gone", &WebServer::Request::Path), 1)
            << "asking again would hold up the search";
        EXPECT_TRUE(LevelManager::Instance()->HasBattleRoyaleLevelWithID("Peak"));
        EXPECT_EQ(pit(), There.Files["/Levels/Pit"]) << isLoggedIn;
        host("Pit,Peak", R"({"corrected":2})");
    }
}

TEST_F(MatchmakingTest, ASearchThatIsCancelledDuringADownloadNeitherHoldsUpTheNextOneNorBeginsItAnew)
{
    There.Answers["GetTitleData"] = R"({"Data":{"LBSStandardRotationLevels":"Large"}})";
    int downloads = 0;
    There.Server.Answer = [&, before = There.Server.Answer](const WebServer::Request& request)
    { return request.Path == "/Levels/Large" ? (++downloads, std::nullopt) : before(request); };
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomBattleRoyale});
    ASSERT_TRUE(until([&] { return downloads == 1; }));
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::DownloadingRequiredLevels);
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomDuel});
    ASSERT_TRUE(untilStep(SearchStep::Connecting));

    Game.World.LoadScene("Gameplay");
    Game.Frames(2);
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomBattleRoyale});
    There.ServeFrames(Game, 60);
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::DownloadingRequiredLevels);
    EXPECT_EQ(downloads, 1);
}

TEST_F(MatchmakingTest, ALevelThatIsCorrectedWhileItArrivesIsFetchedAgain)
{
    There.Answers["GetTitleData"] = R"({"Data":{"LBSStandardRotationLevels":"Pit"}})";
    There.Files["/Levels/Pit"] = R"({"first":1})";
    There.Server.Answer = [&, before = There.Server.Answer](const WebServer::Request& request)
    {
        const std::optional<std::string> answer = before(request);
        if (request.Path == "/Levels/Pit" && std::exchange(There.Files["/Levels/Pit"], "{}") != "{}")
        {
            There.Answers.erase("GetTitleData"); // otherwise the levels would be fetched again for that, too
            matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomBattleRoyale});
        }
        return answer;
    };
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomBattleRoyale});
    ASSERT_TRUE(untilStep(SearchStep::PingingRegions));
    EXPECT_EQ(Files::ReadText(Game.Settings.Saves + "/HostedLevels/Pit.json"), "{}");
}

TEST_F(MatchmakingTest, NoLevelsAreDownloadedDuringAMatch)
{
    listen("L1");
    There.Answers["Matchmake"] = NewGame;
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::DuelInviteCodeJoin, .LobbyID = "L1"});
    ASSERT_TRUE(untilBoth([] { return matchmaking().GetConnectionState() == SearchStep::Connected; }));
    There.Answers["GetTitleData"] = R"({"Data":{"LBSStandardRotationLevels":"Pit"}})";
    There.Files["/Levels/Pit"] = "{}";
    PlayfabLevelDownloadManager::Instance()->RefreshLevelsAndDownloadThem();
    const auto isThere = [] { return LevelManager::Instance()->HasBattleRoyaleLevelWithID("Pit"); };
    There.ServeFrames(Game, 60);
    EXPECT_FALSE(isThere());
    TheSession().Leave();
    EXPECT_TRUE(until(isThere));
}

TEST_F(MatchmakingTest, LevelsMayTakeThreeMinutesAndTheReportSaysSo)
{
    There.Answers["GetTitleData"] = R"({"Data":{"LBSStandardRotationLevels":"Large"}})";
    There.Server.Answer = [before = There.Server.Answer](const WebServer::Request& request)
    { return request.Path == "/Levels/Large" ? std::nullopt : before(request); };
    wait(100);
    Backend::SetTicket({});
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomBattleRoyale});
    ASSERT_TRUE(until([] { return matchmaking().GetConnectionState() == SearchStep::DownloadingRequiredLevels; }));
    wait(170);
    EXPECT_EQ(matchmaking().GetConnectionState(), SearchStep::DownloadingRequiredLevels);
    wait(15);
    ASSERT_TRUE(until([&] { return There.LastOf("WritePlayerEvent").find("matchmaking_error") != std::string::npos; }));
    const Node event = ParseJson(There.LastOf("WritePlayerEvent"));
    EXPECT_NEAR(MemberOf(MemberOf(event, "Body"), "TimeSinceStart").Real(), 180, 5);
}

TEST_F(MatchmakingTest, TheSecondErrorOfASearchIsReportedWithItsTimeToo)
{
    There.Refusals["GetGameServerRegions"] = {"400 Bad Request", R"({"Error":"Unknown"})"};
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::RandomDuel});
    wait(10);
    // The search begins, its request fails, and so there are no regions.
    ASSERT_TRUE(until([&] { return There.CountOf("WritePlayerEvent") == 3; }));
    const Node event = ParseJson(There.LastOf("WritePlayerEvent"));
    EXPECT_GE(MemberOf(MemberOf(event, "Body"), "TimeSinceStart").Real(), 10);
}

TEST_F(MatchmakingTest, QuickJoinAsksModeAfterModeAndTakesTheBestGame)
{
    MultiplayerLoginManager::Instance()->OnLoggedIn("ada");
    There.Answers["GetCurrentGames"] =
        R"({"GameCount":6,"Games":[{"LobbyID":"full","GameMode":"Normal","PlayerUserIds":["a","b"],"Region":"EUWest","RunTime":900},)"
        R"({"LobbyID":"left","GameMode":"EndlessCoop","PlayerUserIds":[],"Region":"EUWest","RunTime":900},)"
        R"({"LobbyID":"given up","GameMode":"EndlessCoop","PlayerUserIds":["ada"],"Region":"EUWest","RunTime":900},)"
        R"({"LobbyID":"far","GameMode":"Normal","PlayerUserIds":["a"],"Region":"Brazil","RunTime":900},)"
        R"({"LobbyID":"old","GameMode":"Normal","PlayerUserIds":["a"],"Region":"EUWest","RunTime":80.5},)"
        R"({"LobbyID":"new","GameMode":"Normal","PlayerUserIds":["a"],"Region":"EUWest","RunTime":8}]})";
    std::vector<GameMode> asked;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::QuickJoinCheckingGameMode,
                                                     Callback<GameMode>([&](GameMode mode) { asked.push_back(mode); }));
    std::string found;
    int failures = 0;
    const auto find = [&]
    {
        matchmaking().FindAnyOpenGame({GameMode::BattleRoyale, GameMode::MultiplayerDuel},
                                      Callback<const GameInfo&>([&](const GameInfo& game) { found = game.LobbyID; }),
                                      Callback<const BackendAnswer&>([&](const BackendAnswer& error)
                                                                     { failures += error.HasFailed() ? 100 : 1; }));
    };
    find();
    EXPECT_TRUE(until([&] { return !found.empty(); }));
    EXPECT_EQ(found, "old");
    EXPECT_EQ(asked, (std::vector{GameMode::BattleRoyale, GameMode::MultiplayerDuel}));
    EXPECT_EQ(failures, 0);

    EXPECT_EQ(There.LastOf("GetCurrentGames").find("Region"), std::string::npos);

    found.clear();
    SettingsManager::Instance()->SetPreferredRegion(PreferredRegion::Brazil);
    find();
    EXPECT_TRUE(until([&] { return !found.empty(); }));
    EXPECT_EQ(found, "far");
    EXPECT_NE(There.LastOf("GetCurrentGames").find(R"("Region":"Brazil")"), std::string::npos);
    SettingsManager::Instance()->SetPreferredRegion(PreferredRegion::Auto);

    There.Answers["GetCurrentGames"] = R"({"GameCount":0})";
    find();
    EXPECT_TRUE(until([&] { return failures > 0; }));
    EXPECT_EQ(failures, 1) << "no open game is no error";

    find();
    EXPECT_TRUE(until([&] { return asked.size() == 8; }));
    matchmaking().CancelQuickJoinMatch();
    There.ServeFrames(Game, 60 * 6);
    EXPECT_EQ(failures, 1);
}

TEST_F(MatchmakingTest, QuickJoinTakesAGameInTheClosestOpenRegionHoweverFarItSeems)
{
    There.Answers["GetCurrentGames"] =
        R"({"GameCount":2,"Games":[)"
        R"({"LobbyID":"far","GameMode":"Normal","PlayerUserIds":["a"],"Region":"Japan","RunTime":90},)"
        R"({"LobbyID":"close","GameMode":"Normal","PlayerUserIds":["a"],"Region":"EUWest","RunTime":8}]})";
    const std::vector<RegionPing> pings{
        {.PingTime = 200, .Region = BackendRegion::USEast}, // closed
        {.PingTime = 300, .Region = BackendRegion::EUWest, .HasNewGameSlotCurrentlyAvailable = true},
        {.PingTime = 400, .Region = BackendRegion::Japan, .HasNewGameSlotCurrentlyAvailable = true}};
    std::string found;
    Game.World.Create("QuickJoin")
        .Add<QuickJoinMatchFinder>()
        .FindBestGame({GameMode::MultiplayerDuel}, pings,
                      Callback<const GameInfo&>([&](const GameInfo& game) { found = game.LobbyID; }),
                      Callback<const BackendAnswer&>([&](const BackendAnswer&) { found = "none"; }));
    EXPECT_TRUE(until([&] { return !found.empty(); }));
    EXPECT_EQ(found, "close");
}

TEST_F(MatchmakingTest, ARegionWithoutAHostIsLeftOut)
{
    const std::string there = There.Server.Address + "/";
    std::vector<RegionPing> pings;
    std::string error;
    bool isDone = false;
    const auto measure = [&](const std::vector<std::string>& addresses)
    {
        std::vector<GameServerRegion> regions;
        for (const std::string& address : addresses)
            regions.push_back({static_cast<BackendRegion>(regions.size()), true, address});
        pings.clear();
        isDone = false;
        Game.World.Create("Pinger").Add<RegionPinger>().GetRegionPings(regions, pings,
                                                                       Callback<>([&] { isDone = true; }),
                                                                       Callback<const std::string&>(
                                                                           [&](const std::string& id)
                                                                           {
                                                                               error = id;
                                                                               isDone = true;
                                                                           }));
        EXPECT_TRUE(until([&] { return isDone; }));
    };
    measure({"http://no..host/", there, "", there});
    ASSERT_EQ(pings.size(), 2u);
    EXPECT_LE(pings[0].PingTime, pings[1].PingTime);
    EXPECT_EQ(error, "");
    measure({"http://no..host/"});
    EXPECT_EQ(error, "connectionErrorNoConnection");
}

TEST_F(MatchmakingTest, ASlowFrameMakesNoRegionFar)
{
    const CustomPing ping(There.Server.Address + "/");
    const auto isAsked = [this]
    {
        There.Server.Serve();
        return std::ranges::any_of(There.Server.Requests,
                                   [](const auto& each) { return each.Head.starts_with("GET"); });
    };
    ASSERT_TRUE(Await(isAsked, [] {}));
    Game.Time.FixedFrame = 1; // the answer arrives long before this frame ends
    Game.Frame(1);
    Game.Time.FixedFrame = 1.0f / 60;
    ASSERT_TRUE(until([&] { return ping.isDone(); }));
    EXPECT_LT(ping.time(), QuickJoinMatchFinder::MaxPingTime);
}

TEST_F(MatchmakingTest, AHostGetsANewServerAndSeesTheCodeOfItsGame)
{
    listen("L1");
    matchmaking().FindAndJoinMatch(
        {.GameType = GameRequestType::CoopChallengeInviteCreate, .ChallengeIDsToInclude = {"Odd"}});
    ASSERT_TRUE(untilBoth([] { return matchmaking().GetConnectionState() == SearchStep::Connected; }));
    EXPECT_EQ(regionsAsked(), std::vector<std::string>{"Japan new"});
    const std::string search = There.LastOf("Matchmake");
    EXPECT_NE(search.find(R"("Includes":[{"Data":{"DoNotMatchWithAnyServer":)"), std::string::npos);
    EXPECT_FALSE(matchmaking().IsLocalPlayerHostOfCustomMatch()) << "that is up to the server";
    makeHost();
    EXPECT_TRUE(untilBoth([] { return matchmaking().IsLocalPlayerHostOfCustomMatch(); }));
    const auto tell = [&](GameRequestType request, const char* code, bool isWaitedFor = true)
    {
        App::Entered server(MatchServer);
        MatchInstance::Post(GlobalTargets::Everyone, static_cast<int>(request), isWaitedFor, code, "L1");
    };
    tell(GameRequestType::CoopChallengeInviteJoin, "OTHER");
    EXPECT_TRUE(untilBoth([] { return matchmaking().GetLastInviteCode() == "OTHER"; }));
    EXPECT_FALSE(Game.Shows("MultiplayerInviteCodeUI"));
    tell(GameRequestType::CoopChallengeInviteCreate, "RUNS", false);
    EXPECT_TRUE(untilBoth([] { return matchmaking().GetLastInviteCode() == "RUNS"; }));
    EXPECT_FALSE(Game.Shows("MultiplayerInviteCodeUI")) << "the match has begun without the host";
    {
        App::Entered server(MatchServer); // after a long frame, the match's leader is there before the code
        TheSession().Instantiate(EntityTemplateTable::ArenaCoopManager);
    }
    EXPECT_TRUE(untilBoth([] { return MatchLeader::Instance() != nullptr; }));
    tell(GameRequestType::CoopChallengeInviteCreate, "AB12");
    EXPECT_TRUE(untilBoth([&] { return Game.Shows("MultiplayerInviteCodeUI"); }));
    const Label& code = *Game.Element("MultiplayerInviteCodeUI/Code/Letters").Find<Label>();
    EXPECT_EQ(code.Text, "AB12");
    EXPECT_FALSE(code.Self().IsActive()) << "others may be watching";
    GameUIRoot::Instance()->MultiplayerInviteCodeUI->OnShowInviteCodeClicked();
    EXPECT_TRUE(code.Self().IsActive());
}

TEST_F(MatchmakingTest, TheNamesOfManyFriendsLeaveTheHostsButtonsFree)
{
    MatchServer.SetMode(GameMode::BattleRoyale);
    listen("L1");
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::BattleRoyaleInviteCodeCreate});
    ASSERT_TRUE(untilBoth([] { return matchmaking().GetConnectionState() == SearchStep::Connected; }));
    const auto comes = [&](int number)
    {
        App::Entered server(MatchServer);
        PlayerInfoState& friendOfHost =
            *TheSession().Instantiate(EntityTemplateTable::PlayerInfoState).Find<MultiplayerPlayerInfoState>()->State();
        friendOfHost.PlayFabID = std::to_string(number);
        friendOfHost.DisplayName = "Friend " + std::to_string(number);
    };
    comes(1);
    {
        App::Entered server(MatchServer);
        MatchInstance::Post(GlobalTargets::Everyone, static_cast<int>(GameRequestType::BattleRoyaleInviteCodeCreate),
                            true, "AB12", "L1");
    }
    const auto friends = [&] { return Game.Element("CodeOfLastBot/Friends").Find<Label>(); };
    EXPECT_TRUE(untilBoth([&] { return Game.Shows("CodeOfLastBot/Friends") && friends()->Text == "Here: Friend 1"; }));
    for (int number = 2; number <= 14; ++number)
        comes(number);
    EXPECT_TRUE(untilBoth([&] { return friends()->Text == "Players here: 14 of 15."; })) << friends()->Text;
}

TEST_F(MatchmakingTest, TheHostsPauseMenuKeepsUpWithTheMatch)
{
    MatchServer.SetMode(GameMode::BattleRoyale);
    listen("L1");
    matchmaking().FindAndJoinMatch({.GameType = GameRequestType::BattleRoyaleInviteCodeCreate});
    ASSERT_TRUE(untilBoth([] { return matchmaking().GetConnectionState() == SearchStep::Connected; }));
    BattleRoyaleManager* match = nullptr;
    {
        App::Entered server(MatchServer);
        match = TheSession().Instantiate(EntityTemplateTable::BattleRoyaleManager).Find<BattleRoyaleManager>();
    }
    const EscMenu& menu = *GameUIRoot::Instance()->EscMenu;
    GameUIRoot::Instance()->EscMenu->Show();
    EXPECT_FALSE(menu.MultiplayerInviteMenuRoot->IsActive());
    makeHost(); // somebody else has left
    EXPECT_TRUE(untilBoth([&] { return menu.MultiplayerInviteMenuRoot->IsActive(); }));
    const auto offers = [&](const std::string& text)
    {
        return untilBoth(
            [&]
            {
                const bool isShown = menu.StartBattleRoyalePlaytestButton->IsActive();
                return (isShown ? menu.StartBattleRoyalePlaytestLabel->Text : "") == text;
            });
    };
    using enum BattleRoyaleMatchProgress;
    for (const auto& [progress, text] :
         {std::pair(InWaitingArea, "Start the match!"), std::pair(GarbageBotsGrabbingPlayers, ""),
          std::pair(FightingStarted, "Final zone!")})
    {
        match->State()->MatchProgress = progress;
        EXPECT_TRUE(offers(text)) << text;
    }
}

TEST(GameModes, HaveNamesAtTheBackend)
{
    using Requests = GameRequestTypeExtensions;
    using Category = GameRequestCategory;
    const struct
    {
        GameRequestType Type;
        Category Own;
        const char* Name;
        GameMode Mode;
        int MostPlayers;
    } cases[] = {
        {GameRequestType::RandomDuel, Category::Default, "Normal", GameMode::MultiplayerDuel, 2},
        {GameRequestType::DuelInviteCodeCreate, Category::CodeCreate, "DuelInvite", GameMode::MultiplayerDuel, 2},
        {GameRequestType::BattleRoyaleInviteCodeJoin, Category::CodeJoin, "BattleRoyaleInvite", GameMode::BattleRoyale,
         15},
        {GameRequestType::CoopInviteCodeJoin, Category::CodeJoin, "CoopInvite", GameMode::EndlessCoop, 5},
        {GameRequestType::RandomCoopChallenge, Category::Default, "CoopChallenge", GameMode::CoopChallenge, 3}};
    for (const auto& [type, own, name, mode, most] : cases)
    {
        for (Category asked : {Category::Default, Category::CodeJoin, Category::CodeCreate, Category::Any})
            EXPECT_EQ(Requests::GetGameModeStringFromGameRequest(type, asked),
                      asked == own || asked == Category::Any ? name : "");
        EXPECT_EQ(Requests::GetGameMode(type), mode);
        EXPECT_EQ(GameModeExtensions::GetGameMode(std::string(name) + "_Phone"), mode);
        EXPECT_EQ(Requests::GetMaxPlayers(type), most);
        EXPECT_EQ(Requests::IsPrivateMatch(type), own != Category::Default);
    }
    EXPECT_EQ(Requests::GetGameRequestTypeFromGameModeString("EndlessCoop"), GameRequestType::RandomEndlessCoop);
    EXPECT_THROW(Requests::GetGameRequestTypeFromGameModeString("CoopInvite"), std::invalid_argument);
    EXPECT_TRUE(GameModeExtensions::IsBlockingEnabledForGameMode("CoopChallenge_Phone"));
    EXPECT_FALSE(GameModeExtensions::IsBlockingEnabledForGameMode("CoopChallengeInvite"));
}

TEST(GameModes, AreOfferedByQuickJoinWithTheirSize)
{
    const GameApp app;
    for (const OnlineMode& mode : OnlineModes)
        EXPECT_EQ(MultiplayerMatchmakingManager::Instance()->GetMaxPlayersForPublicGameMode(std::string(mode.Name)),
                  mode.IsInvite() ? -1 : mode.MaxPlayers)
            << mode.Name;
}

TEST(QuickJoin, PrefersThoseWhoWaitThenLastBotStandingThenTheLongest)
{
    const auto game = [](const char* mode, size_t players, double seconds)
    { return GameInfo{.GameMode = mode, .PlayerUserIds = std::vector<std::string>(players), .RunTime = seconds}; };
    const GameInfo inOrder[] = {game("EndlessCoop", 1, 10), game("BattleRoyale", 5, 500), game("Normal", 1, 900),
                                game("EndlessCoop", 2, 50), game("Normal", 1, 10)};
    for (size_t i = 0; i + 1 < std::size(inOrder); ++i)
    {
        EXPECT_LT(QuickJoinMatchFinder::SortViableGamesByPriority(inOrder[i], inOrder[i + 1]), 0) << i;
        EXPECT_GT(QuickJoinMatchFinder::SortViableGamesByPriority(inOrder[i + 1], inOrder[i]), 0) << i;
    }
}
} // namespace

} // namespace tarnwick
