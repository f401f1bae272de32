#include "backend/GamePort.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/backend/BackendRig.h"
#include "tests/support/Await.h"
#include "tests/support/MemberOf.h"
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <future>
#include <gtest/gtest.h>
#include <set>
#include <sys/wait.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
const std::string anyGame =
    R"({"BuildVersion":"1","GameMode":"EndlessCoop","TagFilter":{"Excludes":[{"Data":{"InProgress":"1"}}]}})";

/// Otherwise, the next test could take a command that has ended for its own.
struct NoCommandsLeft
{
    ~NoCommandsLeft()
    {
        while (wait(nullptr) > 0)
            ;
    }
};

class BackendMatchmaking : public testing::Test
{
    const NoCommandsLeft afterTheBackend;

protected:
    BackendRig backend;
    const std::string servers = backend.ServersSecret();

    void host(const std::string& lobby, const std::string& mode, const std::string& tags = "{}",
              const std::string& players = "[]", const std::string& address = "10.0.0.1:7800") const
    {
        const RigAnswer answer = backend.Ask(
            "RegisterGame", servers,
            R"({"LobbyID":")" + lobby + R"(","BuildVersion":"1","GameMode":")" + mode +
                R"(","Region":"EUWest","MaxPlayers":)" + std::to_string(BackendGames::MaxPlayersOf(mode)) +
                R"(,"Address":")" + address + R"(","Tags":)" + tags + R"(,"PlayerUserIds":)" + players + "}");
        EXPECT_EQ(answer.Text("LobbyID"), lobby) << answer.Error();
    }
    /// With ports that other tests do not use at the same time.
    BackendSettings starting(const std::vector<std::string>& command, int mostGames) const
    {
        BackendSettings settings;
        settings.Folder = backend.Folder;
        settings.StartGame = command;
        settings.MostGames = mostGames;
        settings.FirstGamePort = 10000 + getpid() % 1000 * 16;
        return settings;
    }
    static std::string search(const std::string& mode, const std::string& filter, const std::string& more = "")
    {
        return R"({"BuildVersion":"1","GameMode":")" + mode + R"(","TagFilter":)" + filter + more + "}";
    }
    RigAnswer redeem(const std::string& ticket, const std::string& lobby) const
    {
        return backend.Ask("RedeemMatchmakerTicket", servers,
                           R"({"Ticket":")" + ticket + R"(","LobbyID":")" + lobby + "\"}");
    }
};
} // namespace

TEST_F(BackendMatchmaking, KnowsTheModesOfTheGame)
{
    const std::pair<const char*, int> modes[] = {{"Normal", 2},
                                                 {"DuelInvite", 2},
                                                 {"BattleRoyale", 15},
                                                 {"BattleRoyaleInvite", 15},
                                                 {"EndlessCoop", 3},
                                                 {"CoopInvite", 5},
                                                 {"CoopChallenge", 3},
                                                 {"CoopChallengeInvite", 5},
                                                 {"CoopChallenge_Console", 3},
                                                 {"Chess", 0}};
    for (const auto& [mode, players] : modes)
        EXPECT_EQ(BackendGames::MaxPlayersOf(mode), players) << mode;
}

TEST_F(BackendMatchmaking, ATicketOpensOneGameToOnePlayerOnce)
{
    const BackendRig::Player ada = backend.Login("ada");
    host("lobby", "EndlessCoop");
    host("other", "Normal");
    BackendSettings settings;
    settings.ReadOnlyData[ada.Id]["exclusiveEmotes"] = "Trophy";
    backend.Service->Use(settings);
    const RigAnswer match = backend.Ask("Matchmake", ada.Ticket, anyGame);
    EXPECT_EQ(match.Text("Status"), "Complete");
    EXPECT_EQ(match.Text("LobbyID"), "lobby");
    EXPECT_EQ(match.Text("ServerIPV4Address"), "10.0.0.1");
    const std::string ticket = match.Text("Ticket");
    for (const auto& [shown, where] : {std::pair{ticket, "other"}, {ada.Ticket, "lobby"}, {"", "lobby"}})
        EXPECT_EQ(redeem(shown, where).Error(), "MatchmakerTicketInvalid");
    const RigAnswer known = redeem(ticket, "lobby");
    EXPECT_EQ(known.Text("PlayFabId"), ada.Id);
    EXPECT_EQ(known.Text("DisplayName"), "ada");
    EXPECT_EQ(known.Text("ExclusiveEmotes"), "Trophy");
    EXPECT_EQ(redeem(ticket, "lobby").Error(), "MatchmakerTicketInvalid");

    const std::string late = backend.Ask("Matchmake", ada.Ticket, anyGame).Text("Ticket");
    backend.Time += 120;
    EXPECT_EQ(redeem(late, "lobby").Error(), "MatchmakerTicketInvalid");
}

/// Each time, the game server gives them a new share of its time and of the other players' lines.
TEST_F(BackendMatchmaking, NobodyCanKeepLeavingAGameAndComingBack)
{
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob");
    host("lobby", "EndlessCoop");
    const auto joins = [&](const BackendRig::Player& player)
    { return redeem(backend.Ask("Matchmake", player.Ticket, anyGame).Text("Ticket"), "lobby").Error(); };
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(joins(ada), "");
    EXPECT_EQ(joins(ada), "TooManyRequests");
    EXPECT_EQ(joins(bob), "");
    backend.Time += 10;
    EXPECT_EQ(joins(ada), "");
}

TEST_F(BackendMatchmaking, APlaceDoesNotWaitForThoseWhoNeverCome)
{
    host("duel", "Normal");
    const BackendRig::Player ada = backend.Login("ada");
    const std::string duel = search("Normal", "{}");
    const auto statusFor = [&](const std::string& name)
    { return backend.Ask("Matchmake", backend.Login(name).Ticket, duel).Text("Status"); };
    for (int round = 0; round < 2; ++round)
    {
        EXPECT_EQ(statusFor("idler"), "Complete");
        EXPECT_EQ(statusFor("loafer"), "Complete");
        EXPECT_EQ(backend.Ask("Matchmake", ada.Ticket, duel).Text("Status"), "GameNotFound");
        backend.Time += HostedGame::SecondsToCome;
        host("duel", "Normal");
    }
    EXPECT_EQ(statusFor("idler"), "Complete");
    EXPECT_EQ(statusFor("loafer"), "Complete");
    EXPECT_EQ(backend.Ask("Matchmake", ada.Ticket, duel).Text("Status"), "Complete")
        << "they may come, but nothing is kept for them any more";
}

TEST_F(BackendMatchmaking, CodesCannotBeGuessedInAHurry)
{
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob");
    host("secret", "DuelInvite", R"({"MatchID":"AB12"})");
    std::map<std::string, int> errors;
    for (int i = 0; i < 110; ++i)
        ++errors[backend
                     .Ask("GetCurrentGames", (i % 2 ? ada : bob).Ticket,
                          search("DuelInvite", R"({"Includes":[{"Data":{"MatchID":"AAAA"}}]})"))
                     .Error()];
    EXPECT_EQ(errors, (std::map<std::string, int>{{"", 100}, {"TooManyRequests", 10}})) << "with two accounts either";
    EXPECT_EQ(backend.Ask("GetCurrentGames", ada.Ticket, anyGame).Error(), "") << "public games are no secret";
}

TEST_F(BackendMatchmaking, WhomPlayersBlockDuringAMatchDoesNotFindItAgain)
{
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob");
    const auto block = [&](const std::string& ids)
    {
        backend.Ask("UpdateUserData", ada.Ticket, R"({"Data":{"BlockList":"{\"BlockList\":[)" + ids + R"(]}"}})");
        host("lobby", "EndlessCoop", R"({"0":"Joined",")" + ada.Id + R"(":"Joined"})", "[\"" + ada.Id + "\"]");
    };
    const auto isExcluded = [&](const std::string& tag)
    {
        return backend
                   .Ask("Matchmake", bob.Ticket,
                        search("EndlessCoop", R"({"Excludes":[{"Data":{")" + tag + R"(":"Blocked"}}]})"))
                   .Text("Status") == "GameNotFound";
    };
    block("");
    EXPECT_FALSE(isExcluded(bob.Id));
    block(R"({\"PlayfabId\":\"ChallengeID\"},{\"PlayfabId\":\")" + bob.Id + R"(\"},{\"PlayfabId\":7},{})");
    EXPECT_TRUE(isExcluded(bob.Id));
    EXPECT_FALSE(isExcluded("ChallengeID")) << "only players can be blocked";
    block("");
    EXPECT_FALSE(isExcluded(bob.Id)) << "they have made up";
}

TEST_F(BackendMatchmaking, TagsDecideWhoMeets)
{
    const BackendRig::Player ada = backend.Login("ada");
    host("running", "EndlessCoop", R"({"InProgress":"1"})");
    host("full", "EndlessCoop", "{}", R"(["x","y","z"])");
    host("enemy", "EndlessCoop", "{\"" + ada.Id + "\":\"Blocked\"}");
    host("lava", "CoopChallenge", R"({"ChallengeID":"Lava"})");
    host("secret", "DuelInvite", R"({"MatchID":"AB12"})");
    const std::string notBlocked =
        R"({"Excludes":[{"Data":{"InProgress":"1"}},{"Data":{")" + ada.Id + R"(":"Blocked"}}]})";
    const struct
    {
        std::string Fields, LobbyID, Status;
    } cases[] = {
        {search("EndlessCoop", notBlocked), "", "GameNotFound"},
        {search("EndlessCoop", R"({"Excludes":[{"Data":{"InProgress":"1"}}]})"), "enemy", "Complete"},
        {search("EndlessCoop", "{}", R"(,"LobbyId":"full")"), "", "NoAvailableSlots"},
        {search("EndlessCoop", notBlocked, R"(,"LobbyId":"running")"), "", "SessionClosed"},
        {search("Normal", "{}", R"(,"LobbyId":"lava")"), "", "GameNotFound"},
        {search("CoopChallenge", R"({"Includes":[{"Data":{"ChallengeID":"Ice"}}]})"), "", "GameNotFound"},
        {search("CoopChallenge", R"({"Includes":[{"Data":{"ChallengeID":"Ice"}},{"Data":{"ChallengeID":"Lava"}}]})"),
         "lava", "Complete"},
        {search("DuelInvite", "{}"), "", "GameNotFound"},
        {search("DuelInvite", "{}", R"(,"LobbyId":"secret")"), "secret", "Complete"},
    };
    for (const auto& each : cases)
    {
        const RigAnswer answer = backend.Ask("Matchmake", ada.Ticket, each.Fields);
        EXPECT_EQ(answer.Text("Status"), each.Status) << each.Fields;
        EXPECT_EQ(answer.Text("LobbyID"), each.LobbyID) << each.Fields;
    }
    EXPECT_EQ(backend.Ask("Matchmake", ada.Ticket, search("Chess", "{}")).Text("ErrorMessage"), "Game mode not found");
    EXPECT_EQ(backend.Ask("Matchmake", ada.Ticket, search("Normal_$(reboot)", "{}")).Error(), "InvalidParams");

    const auto count = [&](const std::string& fields)
    { return MemberOf(backend.Ask("GetCurrentGames", ada.Ticket, fields).Body, "GameCount").Whole(); };
    EXPECT_EQ(count(search("EndlessCoop", R"({"Includes":[{"Data":{}}]})")), 3);
    EXPECT_EQ(count(search("DuelInvite", R"({"Includes":[{"Data":{}}]})")), 0) << "strangers see no private games";
    EXPECT_EQ(count(search("DuelInvite", R"({"Includes":[{"Data":{"MatchID":"AB12"}}]})")), 1);
    const std::string manyCodes = R"({"Includes":[{"Data":{"MatchID":"AB11"}},{"Data":{"MatchID":"AB12"}}]})";
    EXPECT_EQ(count(search("DuelInvite", manyCodes)), 0) << "nobody may try them all";
    const auto regionFor = [&](const char* wish)
    {
        const RigAnswer found = backend.Ask("GetCurrentGames", ada.Ticket, search("EndlessCoop", "{}", wish));
        return MemberOf(MemberOf(found.Body, "Games").Items().at(0), "Region").Text();
    };
    EXPECT_EQ(regionFor(""), "EUWest");
    EXPECT_EQ(regionFor(R"(,"Region":"Japan")"), "Japan") << "in one place all are near enough";
    backend.Time += 20;
    EXPECT_EQ(count(search("EndlessCoop", "{}")), 0) << "silent servers are lost";
}

TEST_F(BackendMatchmaking, WhoHasLostAPrivateMatchFindsItUnderWay)
{
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob"), cleo = backend.Login("cleo");
    const std::string underWay = R"({"InProgress":"1","MatchID":"AB12"})";
    host("duel", "DuelInvite", underWay, R"([")" + bob.Id + R"("],"AbsentUserIds":[")" + ada.Id + "\"]");
    host("public", "BattleRoyale", underWay, R"([")" + bob.Id + R"("],"AbsentUserIds":[")" + ada.Id + "\"]");
    const std::string excludes = R"("Excludes":[{"Data":{"InProgress":"1"}}]})",
                      byCode = R"({"Includes":[{"Data":{"MatchID":"AB12"}}],)" + excludes;
    const auto finds = [&](const BackendRig::Player& player)
    {
        const RigAnswer found = backend.Ask("GetCurrentGames", player.Ticket, search("DuelInvite", byCode));
        const RigAnswer joined =
            backend.Ask("Matchmake", player.Ticket, search("DuelInvite", "{" + excludes, R"(,"LobbyId":"duel")"));
        EXPECT_EQ(joined.Text("Status"), MemberOf(found.Body, "GameCount").Whole() == 1 ? "Complete" : "SessionClosed");
        return joined.Text("Status") == "Complete";
    };
    EXPECT_TRUE(finds(ada));
    EXPECT_TRUE(finds(bob)) << "the server may not have noticed it yet";
    EXPECT_FALSE(finds(cleo));
    EXPECT_EQ(backend.Ask("Matchmake", ada.Ticket, search("BattleRoyale", "{" + excludes)).Text("Status"),
              "GameNotFound")
        << "with strangers he wants another one";
}

TEST_F(BackendMatchmaking, AFriendWithAnotherVersionIsToldSo)
{
    const BackendRig::Player ada = backend.Login("ada");
    host("secret", "DuelInvite", R"({"MatchID":"AB12"})");
    host("public", "Normal");
    const auto ask = [&](const char* operation, const char* mode, const std::string& filter, const std::string& more)
    {
        return backend.Ask(operation, ada.Ticket,
                           R"({"BuildVersion":"2","GameMode":")" + std::string(mode) + R"(","TagFilter":)" + filter +
                               more + "}");
    };
    const std::string byCode = R"({"Includes":[{"Data":{"MatchID":"AB12"}}]})";
    EXPECT_EQ(MemberOf(ask("GetCurrentGames", "DuelInvite", byCode, "").Body, "GameCount").Whole(), 1);
    for (const RigAnswer& refusal :
         {ask("Matchmake", "DuelInvite", "{}", R"(,"LobbyId":"secret")"), ask("Matchmake", "DuelInvite", byCode, "")})
        EXPECT_EQ(refusal.Text("ErrorMessage"), "Game mode not found in the version 1");
    EXPECT_EQ(MemberOf(ask("GetCurrentGames", "Normal", "{}", "").Body, "GameCount").Whole(), 0);
    EXPECT_EQ(ask("Matchmake", "Normal", "{}", "").Text("Status"), "GameNotFound");
}

TEST_F(BackendMatchmaking, NobodyIsSentToAServerOfAnotherVersion)
{
    backend.Service->Use(starting({"/bin/true"}, 4));
    const std::string ada = backend.Login("ada").Ticket;
    const auto lobby = [&] {
        return backend.Ask("Matchmake", ada, search("DuelInvite", "{}", R"(,"StartNewIfNoneFound":true)"))
            .Text("LobbyID");
    };
    const auto mustEnd = [&](const std::string& id)
    {
        const RigAnswer answer =
            backend.Ask("RegisterGame", servers,
                        R"({"LobbyID":")" + id + R"(","BuildVersion":"2","GameMode":"DuelInvite","Address":"a:1"})");
        return MemberOf(answer.Body, "MustEnd").Bool();
    };
    const auto error = [&](const std::string& id)
    { return backend.Ask("GetSessionList", ada, R"({"LobbyID":")" + id + "\"}").Error(); };
    const std::string updated = lobby();
    EXPECT_TRUE(mustEnd(updated)) << "the host has built a new version, but not restarted the backend";
    EXPECT_EQ(error(updated), "GameNotFound");
    const std::string running = lobby();
    host(running, "DuelInvite");
    EXPECT_FALSE(mustEnd(running)) << "it goes on while its files change";
    EXPECT_EQ(error(running), "");
}

TEST_F(BackendMatchmaking, AHundredFullGamesDoNotHideOneWithAPlace)
{
    for (int i = 0; i < 100; ++i)
        host("full" + std::to_string(i), "Normal", "{}", R"(["x","y"])");
    host("open", "Normal", "{}", R"(["z"])");
    const RigAnswer found = backend.Ask("GetCurrentGames", backend.Login("ada").Ticket, search("Normal", "{}"));
    const std::vector<Node>& games = MemberOf(found.Body, "Games").Items();
    ASSERT_EQ(games.size(), 100u);
    EXPECT_EQ(MemberOf(games[0], "LobbyID").Text(), "open");
}

TEST_F(BackendMatchmaking, StartsAServerForThoseWhoFindNoneAndSeatsTheNextOneThere)
{
    const std::string heard = backend.Folder + "/words", script = backend.Folder + "/start",
                      registered = backend.Folder + "/registered";
    Files::WriteText(script, "printf '%s\\n' \"$@\" > '" + heard + ".new'; mv '" + heard + ".new' '" + heard +
                                 "'; while [ -f \"$0\" ] && ! [ -f '" + registered + "' ]; do sleep 0.01; done\n");
    backend.Service->Use(starting({"/bin/sh", script}, 1));
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob"), cleo = backend.Login("cleo");
    const std::string create = search("Normal", "{}", R"(,"StartNewIfNoneFound":true)");
    const RigAnswer first = backend.Ask("Matchmake", ada.Ticket, create);
    const std::string lobby = first.Text("LobbyID");
    EXPECT_EQ(first.Text("Status"), "Complete") << first.Error();
    EXPECT_EQ(backend.Ask("Matchmake", bob.Ticket, create).Text("LobbyID"), lobby);
    EXPECT_EQ(backend.Ask("Matchmake", cleo.Ticket, create).Text("ErrorMessage"), "There are no free game servers");

    BackendSettings elsewhere = starting({"/bin/sh", script}, 1);
    elsewhere.Regions = {{.Name = "EUWest"}};
    backend.Service->Use(elsewhere);
    const std::string inJapan = search("DuelInvite", "{}", R"(,"Region":"Japan","StartNewIfNoneFound":true)");
    EXPECT_EQ(backend.Ask("Matchmake", cleo.Ticket, inJapan).Text("ErrorMessage"),
              "There are no servers in the region Japan");

    ASSERT_TRUE(Await([&] { return Files::FileExists(heard); }, [] {}));
    const std::string words = Files::ReadText(heard);
    for (const std::string& word :
         {std::string("-game_mode=Normal"), "--lobby=" + lobby, "--backend=" + backend.Server->Url()})
        EXPECT_NE(words.find(word + "\n"), std::string::npos) << words;
    EXPECT_EQ(words.find(servers), std::string::npos) << "everybody can read command lines";

    const auto sessions = [&] { return backend.Ask("GetSessionList", ada.Ticket, R"({"LobbyID":")" + lobby + "\"}"); };
    ASSERT_EQ(sessions().Error(), "");
    EXPECT_TRUE(MemberOf(sessions().Body, "Sessions").Items().empty());
    host(lobby, "Normal");
    Files::WriteText(registered, "");
    siginfo_t ended;
    ASSERT_EQ(waitid(P_ALL, 0, &ended, WEXITED | WNOWAIT), 0);
    ++backend.Time; // the backend looks after the commands once a second
    ASSERT_EQ(sessions().Error(), "") << "the command has ended, but not the server that it started";
    EXPECT_EQ(MemberOf(MemberOf(sessions().Body, "Sessions").Items().at(0), "Address").Text(), "10.0.0.1:7800");
    backend.Ask("EndGame", servers, R"({"LobbyID":")" + lobby + "\"}");
    EXPECT_EQ(sessions().Error(), "GameNotFound");
}

TEST_F(BackendMatchmaking, TwoBackendsOfOneMachineGiveTheirServersDifferentPorts)
{
    const std::string heard = backend.Folder + "/heard", script = backend.Folder + "/start";
    Files::WriteText(script, "for word; do case $word in --listen=*) echo $word >> '" + heard + "';; esac; done\n");
    BackendSettings settings = starting({"/bin/sh", script}, 8);
    const BackendRig other;
    const size_t all = 2 * static_cast<size_t>(settings.MostGames);
    for (const BackendRig* each : {&std::as_const(backend), &other})
    {
        settings.Folder = each->Folder;
        each->Service->Use(settings);
        for (int i = 0; i < settings.MostGames; ++i)
        {
            const std::string name = "player" + std::to_string(i);
            EXPECT_EQ(each->Service
                          ->Answer("Matchmake", each->Login(name).Ticket, "10.0.0." + std::to_string(i),
                                   search("DuelInvite", "{}", R"(,"StartNewIfNoneFound":true)"))
                          .Status,
                      200);
        }
    }
    std::vector<std::string> ports;
    Await([&] { return ports.size() >= all; },
          [&] { ports = SplitAtWhiteSpace(Files::FileExists(heard) ? Files::ReadText(heard) : ""); });
    EXPECT_EQ(ports.size(), all);
    EXPECT_EQ(std::set(ports.begin(), ports.end()).size(), all);
}

TEST_F(BackendMatchmaking, GamesOnAnotherMachineHaveDifferentPorts)
{
    const std::string heard = backend.Folder + "/heard", script = backend.Folder + "/start";
    Files::WriteText(script,
                     "for word; do case $word in --address=*) echo ${word##*:} >> '" + heard + "';; esac; done");
    const BackendSettings settings = starting({"/bin/sh", script}, 4);
    backend.Service->Use(settings);
    std::vector<std::string> ports;
    for (int i = 0; i <= settings.GamePorts(); ++i)
    {
        const std::string ticket = backend.Login("player" + std::to_string(i)).Ticket;
        const std::string lobby =
            backend.Ask("Matchmake", ticket, search("DuelInvite", "{}", R"(,"StartNewIfNoneFound":true)"))
                .Text("LobbyID");
        ASSERT_TRUE(Await([&] { return ports.size() > static_cast<size_t>(i); },
                          [&] { ports = SplitAtWhiteSpace(Files::FileExists(heard) ? Files::ReadText(heard) : ""); }));
        ++backend.Time;
        host(lobby, "DuelInvite", "{}", R"(["x"])", "10.0.0.7:" + ports.back());
        if (i > 0) // only the first game goes on
            backend.Ask("EndGame", servers, R"({"LobbyID":")" + lobby + "\"}");
    }
    EXPECT_EQ(std::ranges::count(ports, ports[0]), 1);
}

TEST_F(BackendMatchmaking, GamesOnThisMachineNeedNoRouterAndFollowItsAddress)
{
    const std::string heard = backend.Folder + "/heard", own = backend.Folder + "/own",
                      other = backend.Folder + "/other";
    for (const std::string& program : {own, other})
    {
        Files::WriteText(program, "#!/bin/sh\necho \"$0 $*\" >> '" + heard + "'\n");
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    }
    BackendSettings settings = starting({own, "--newcomers=32"}, 8);
    settings.GameServer = own;
    settings.Host = "203.0.113.5";
    settings.Url = "https://play.example.org";
    const auto start = [&](const std::string& player)
    {
        backend.Service->Use(settings);
        const RigAnswer match = backend.Ask("Matchmake", backend.Login(player).Ticket,
                                            search("DuelInvite", "{}", R"(,"StartNewIfNoneFound":true)"));
        std::string line;
        Await([&] { return !line.empty(); },
              [&]
              {
                  for (const std::string& each : Split(Files::FileExists(heard) ? Files::ReadText(heard) : "", '\n'))
                      if (each.find(match.Text("LobbyID")) != std::string::npos)
                          line = each;
              });
        return std::pair(match.Text("LobbyID"), line);
    };
    const std::string url = backend.Server->Url(), port = url.substr(url.rfind(':'));
    const auto [lobby, words] = start("ada");
    EXPECT_NE(words.find("--backend=http://203.0.113.5" + port + " --backend-at=127.0.0.1" + port + " "),
              std::string::npos)
        << words;
    const auto expectNoShortcut = [&](const std::string& started)
    {
        EXPECT_NE(started.find("--backend=https://play.example.org "), std::string::npos) << started;
        EXPECT_EQ(started.find("--backend-at"), std::string::npos) << started;
    };
    backend.Service->SetLocalUrl("https://127.0.0.1" + port);
    expectNoShortcut(start("dan").second); // behind a web server, the backend's own certificate can be self-signed
    backend.Service->SetLocalUrl(url);
    settings.StartGame = {other};
    expectNoShortcut(start("bob").second);

    settings.Host = "203.0.113.88";
    backend.Service->Use(settings);
    host(lobby, "DuelInvite", R"({"MatchID":"CODE"})", "[]", ":7800");
    const RigAnswer found =
        backend.Ask("GetSessionList", backend.Login("cleo").Ticket, R"({"LobbyID":")" + lobby + "\"}");
    EXPECT_EQ(MemberOf(MemberOf(found.Body, "Sessions").Items().at(0), "Address").Text(), "203.0.113.88:7800");
}

TEST(GamePort, IsOpenWherePlayersLookForIt)
{
    EXPECT_EQ(GamePort::HostToListenAt("127.0.0.2"), "127.0.0.2");
    EXPECT_EQ(GamePort::HostToListenAt("203.0.113.5"), "0.0.0.0") << "a router's address, which nobody here has";
}

TEST_F(BackendMatchmaking, NobodyTakesAllServersAndARestartForgetsNone)
{
    const BackendSettings settings = starting({"/bin/true"}, 4);
    backend.Service->Use(settings);
    int players = 0;
    const auto startFrom = [&](BackendService& service, const std::string& address)
    {
        const std::string ticket = backend.Login("player" + std::to_string(++players)).Ticket;
        const Node answer = ParseJson(
            service.Answer("Matchmake", ticket, address, search("DuelInvite", "{}", R"(,"StartNewIfNoneFound":true)"))
                .Json);
        const Node* lobby = answer.Find("LobbyID");
        return lobby ? lobby->Text() : MemberOf(answer, "ErrorMessage").Text();
    };
    const std::string none = "There are no free game servers";
    std::vector<std::string> lobbies;
    for (const char* address : {"10.0.0.1", "10.0.0.2"})
    {
        for (int i = 0; i < 2; ++i, ++backend.Time)
            EXPECT_NE(lobbies.emplace_back(startFrom(*backend.Service, address)), none);
        EXPECT_EQ(startFrom(*backend.Service, address), none) << "half of them is enough for one address";
    }
    const auto mustEnd = [&](const std::string& lobby, const std::string& players)
    {
        return MemberOf(backend
                            .Ask("RegisterGame", servers,
                                 R"({"LobbyID":")" + lobby + R"(","BuildVersion":"1","GameMode":"DuelInvite",)" +
                                     R"("PlayerUserIds":[)" + players + "]}")
                            .Body,
                        "MustEnd")
            .Bool();
    };
    EXPECT_FALSE(mustEnd(lobbies[0], R"("somebody")"));
    const std::string newest = startFrom(*backend.Service, "10.0.0.3");
    EXPECT_NE(newest, none) << "a server that nobody has joined must give way";
    EXPECT_EQ(startFrom(*backend.Service, "10.0.0.2"), none) << "no other address has started more in vain";
    EXPECT_FALSE(mustEnd(lobbies[1], ""));
    EXPECT_TRUE(mustEnd(lobbies[2], "")) << "the oldest server of the address with most of them";
    EXPECT_FALSE(mustEnd(newest, ""));
    EXPECT_NE(startFrom(*backend.Service, "10.0.0.4"), none);
    EXPECT_EQ(startFrom(*backend.Service, "10.0.0.5"), none) << "the others are still on their way to theirs";
    backend.Time += 5;
    EXPECT_NE(startFrom(*backend.Service, "10.0.0.5"), none);

    BackendService restarted(settings);
    restarted.Now = backend.Service->Now;
    for (const std::string& lobby : {lobbies[0], lobbies[1], lobbies[2], lobbies[3], std::string("by hand")})
        restarted.Answer("RegisterGame", servers, "10.0.0.9",
                         R"({"LobbyID":")" + lobby + R"(","BuildVersion":"1","GameMode":"DuelInvite"})");
    EXPECT_EQ(startFrom(restarted, "10.0.0.3"), none);
    restarted.Answer("EndGame", servers, "10.0.0.9", R"({"LobbyID":")" + lobbies[0] + "\"}");
    EXPECT_NE(startFrom(restarted, "10.0.0.3"), none);
}

TEST_F(BackendMatchmaking, TwoHundredWhoSearchAtOnceAreAllAnswered)
{
    for (int i = 0; i < 70; ++i)
        host("lobby" + std::to_string(i), "EndlessCoop");
    std::vector<std::string> tickets;
    for (int i = 0; i < 200; ++i)
        tickets.push_back(backend.Login("player" + std::to_string(i)).Ticket);
    std::vector<std::future<RigAnswer>> answers;
    const auto start = std::chrono::steady_clock::now();
    for (const std::string& ticket : tickets)
        answers.push_back(
            std::async(std::launch::async, [&, ticket] { return backend.Ask("Matchmake", ticket, anyGame); }));
    std::map<std::string, int> seated;
    for (std::future<RigAnswer>& answer : answers)
        ++seated[answer.get().Text("LobbyID")];
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    RecordProperty("Seconds", std::to_string(taken.count()));
    std::printf("200 answers took %.3f s\n", taken.count());
    EXPECT_EQ(seated.count(""), 0u);
    for (const auto& [lobby, players] : seated)
        EXPECT_LE(players, 3) << lobby;
}

} // namespace tarnwick
