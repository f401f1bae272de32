/*
 * Runs a match server against a backend and checks what passes between them: tickets, the invite
 * code, bans, victories and what happens when the backend is gone. The match advances in ticks
 * while the backend answers in real time, so what depends on an answer is awaited with soon, which
 * keeps both going. The tests mostly ask the backend itself about the result, as a player would.
 * SetUp has to store the backend's address before the server begins to listen.
 */
#include "match/hub/MatchRegistration.h"
#include "core/foundation/GameVersionManager.h"
#include "engine/base/Files.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "online/Backend.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "tests/backend/BackendRig.h"
#include "tests/match/hub/MatchPeers.h"
#include "tests/support/MemberOf.h"
#include "twitch/VersionNumberManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A private duel on a server that is registered with a real backend.
class MatchRegistrationTest : public testing::Test
{
protected:
    // Declared before the peers and therefore destroyed after them, so the server never outlives
    // the rig it talks to.
    BackendRig backend;
    MatchPeers peers{GameMode::MultiplayerDuel};
    std::string version;

    void SetUp() override
    {
        GameVersionManager::SetMultiplayerServerBuild(peers.Server);
        peers.Server.Preferences.Set("online.backend", backend.Server->Url());
        peers.AtServer(
            [&]
            {
                Backend::SetTicket(backend.ServersSecret());
                // The players' requests have to name the same version as the server, so ask puts
                // this one into each of them.
                version = VersionNumberManager::Instance()->GetVersionString();
                MatchServerSettings& settings = MatchServer::Settings();
                settings.Listen = [this] { return peers.Network->Server(); };
                // MatchPeers::Serve would accept everybody. Here the backend decides, so Join
                // needs a ticket that comes from it.
                settings.Identify = MatchRegistration::Identify;
                settings.AtBackend = {.LobbyID = "lobby", .Region = "EUWest", .Address = "127.0.0.1:7800"};
                MultiplayerMatchManager::Instance()->SetGameModeString("DuelInvite");
                MultiplayerMatchManager::Instance()->Server().Listen();
            });
    }
    bool soon(const std::function<bool()>& condition) { return peers.UntilAnswered(condition); }
    // The last argument holds further JSON members without braces. With "LobbyId":"lobby" the
    // request becomes {"BuildVersion":"...","GameMode":"DuelInvite","LobbyId":"lobby"}.
    RigAnswer ask(const BackendRig::Player& player, const char* operation, const std::string& more) const
    {
        return backend.Ask(operation, player.Ticket,
                           R"({"BuildVersion":")" + version + R"(","GameMode":"DuelInvite",)" + more + "}");
    }
    // The lobby is the one that SetUp has given to the server. Every call asks anew, so a test can
    // wait until there is a ticket and then fetch a separate one for each player.
    std::string ticketFor(const BackendRig::Player& player) const
    {
        return ask(player, "Matchmake", R"("LobbyId":"lobby")").Text("Ticket");
    }
};
} // namespace

TEST_F(MatchRegistrationTest, FriendsMeetByTheCodeAndTheServerEndsWhenTheyHaveLeft)
{
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob");
    std::string ticket;
    ASSERT_TRUE(soon([&] { return !(ticket = ticketFor(ada)).empty(); }));
    // The ticket of her login proves who she is to the backend, but doesn't let her into a match.
    // That takes the one from Matchmake.
    EXPECT_FALSE(peers.Join(ada.Id, GameRequestType::DuelInviteCodeCreate, ada.Ticket));
    GameApp* host = peers.Join(ada.Id, GameRequestType::DuelInviteCodeCreate, ticket);
    ASSERT_TRUE(host);
    EXPECT_FALSE(peers.Join(bob.Id, GameRequestType::DuelInviteCodeJoin, ticket)) << "it has been used";

    const auto codeOfHost = [&]
    { return MatchPeers::In(*host, [] { return MultiplayerMatchmakingManager::Instance()->GetLastInviteCode(); }); };
    // The code reaches the host's client some time after she has joined.
    EXPECT_TRUE(soon([&] { return codeOfHost().size() == 4; }));
    const std::string code = codeOfHost();
    // Gives the ids as a JSON list, an empty text if no game has this code, or the backend's
    // error, so that a failed expectation shows its reason.
    const auto playersByCode = [&]() -> std::string
    {
        peers.Ticks(10); // a player has 60 requests in total, since this backend's clock stands still
        const RigAnswer found =
            ask(bob, "GetCurrentGames", R"("TagFilter":{"Includes":[{"Data":{"MatchID":")" + code + "\"}}]}");
        const Node* games = found.Body.Find("Games");
        if (!games)
            return found.Error();
        return games->Items().empty() ? "" : WriteJson(*games->Items()[0].Find("PlayerUserIds"));
    };
    EXPECT_TRUE(soon([&] { return playersByCode() == "[\"" + ada.Id + "\"]"; })) << playersByCode();
    EXPECT_TRUE(peers.Join(bob.Id, GameRequestType::DuelInviteCodeJoin, ticketFor(bob)));
    peers.Lose(*host);
    EXPECT_TRUE(soon([&] { return playersByCode() == "[]"; })) << playersByCode() << ": his own place is free for him";
}

TEST_F(MatchRegistrationTest, ABanEndsTheMatchOfItsPlayer)
{
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob");
    ASSERT_TRUE(soon([&] { return !ticketFor(ada).empty(); }));
    ASSERT_TRUE(peers.Join(ada.Id, GameRequestType::DuelInviteCodeCreate, ticketFor(ada)));
    ASSERT_TRUE(peers.Join(bob.Id, GameRequestType::DuelInviteCodeJoin, ticketFor(bob)));
    BackendSettings settings;
    // Both are already playing when the ban is made, so it has to reach a running match and not
    // just the next login.
    settings.Bans[bob.Id] = ParseJson(R"({"Until":"Indefinite"})");
    backend.Service->Use(settings);
    const auto isThere = [&](const BackendRig::Player& player)
    {
        return peers.AtServer(
            [&] { return MultiplayerPlayerInfoManager::Instance()->GetConnection(player.Id) != nullptr; });
    };
    EXPECT_TRUE(soon([&] { return !isThere(bob); }));
    EXPECT_TRUE(isThere(ada));
}

TEST_F(MatchRegistrationTest, AVictoryIsCountedOnceHoweverOftenItIsReported)
{
    const BackendRig::Player ada = backend.Login("ada");
    // Asks the service directly, past the server that is shut down below. A player without
    // statistics has an empty list, which counts as 0.
    const auto victories = [&] // also while nobody can reach the backend
    {
        const BackendService::Reply answer = backend.Service->Answer(
            "GetPlayerStatistics", ada.Ticket, "127.0.0.1", R"({"StatisticNames":["LastBotStandingWinsLive"]})");
        const Node body = ParseJson(answer.Json);
        const std::vector<Node>& found = MemberOf(body, "Statistics").Items();
        return found.empty() ? 0 : MemberOf(found[0], "Value").Whole();
    };
    BackendSettings settings;
    settings.Listen = backend.Server->Url().substr(7);
    backend.Server.reset();
    peers.AtServer([&] { MultiplayerMatchManager::Instance()->Server().AddWin(ada.Id); });
    // One second in which the report can't arrive.
    peers.Ticks(60);
    EXPECT_EQ(victories(), 0);
    backend.Server = std::make_unique<BackendServer>(*backend.Service, settings);
    // A second registration for the same match, which finds the victory that is still waiting.
    // Nothing else drives it, so the loop below calls its OnFrame. Now two of them report the same
    // victory.
    const auto next =
        peers.AtServer([] { return std::make_unique<MatchRegistration>(*MultiplayerMatchManager::Instance()); });
    EXPECT_TRUE(soon(
        [&]
        {
            peers.AtServer([&] { next->OnFrame(); });
            return victories() == 1;
        }));
    peers.Ticks(60 * 6); // the first player tries again
    // The waiting victory is kept as a file until it is settled. Only when none is left can the
    // count be final.
    EXPECT_TRUE(soon([&] { return Files::ListTree(peers.Server.Settings.Saves + "/wins").empty(); }));
    EXPECT_EQ(victories(), 1);
}

TEST_F(MatchRegistrationTest, ServesOnWithoutItsBackendAndEndsWhenNobodyComes)
{
    const BackendRig::Player ada = backend.Login("ada");
    // The server has to be registered before the backend disappears, or this would test a server
    // that never had one.
    ASSERT_TRUE(soon([&] { return !ticketFor(ada).empty(); }));
    backend.Server.reset();
    // After 80 seconds alone the server still runs, and after 15 more it has ended, so its
    // patience lies between 80 and 95 seconds of game time. Ticks doesn't sleep, so the test
    // needn't take that long.
    peers.Ticks(60 * 80);
    EXPECT_FALSE(peers.Server.Quits());
    peers.Ticks(60 * 15);
    EXPECT_TRUE(peers.Server.Quits());
}

} // namespace tarnwick
