#include "match/hub/MatchRegistration.h"
#include "core/foundation/GameVersionManager.h"
#include "match/MultiplayerMatchManager.h"
#include "online/Backend.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "tests/backend/BackendRig.h"
#include "tests/match/hub/MatchPeers.h"
#include "twitch/VersionNumberManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A private duel on a server that a real backend knows.
class MatchRegistrationTest : public testing::Test
{
protected:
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
                version = VersionNumberManager::Instance()->GetVersionString();
                MatchServerSettings& settings = MatchServer::Settings();
                settings.Listen = [this] { return peers.Network->Server(); };
                settings.Identify = MatchRegistration::Identify;
                settings.AtBackend = {.LobbyID = "lobby", .Region = "EUWest", .Address = "127.0.0.1:7800"};
                MultiplayerMatchManager::Instance()->SetGameModeString("DuelInvite");
                MultiplayerMatchManager::Instance()->Server().Listen();
            });
    }
    bool soon(const std::function<bool()>& condition) { return peers.UntilAnswered(condition); }
    RigAnswer ask(const BackendRig::Player& player, const char* operation, const std::string& more) const
    {
        return backend.Ask(operation, player.Ticket,
                           R"({"BuildVersion":")" + version + R"(","GameMode":"DuelInvite",)" + more + "}");
    }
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
    EXPECT_FALSE(peers.Join(ada.Id, GameRequestType::DuelInviteCodeCreate, ada.Ticket));
    GameApp* host = peers.Join(ada.Id, GameRequestType::DuelInviteCodeCreate, ticket);
    ASSERT_TRUE(host);
    EXPECT_FALSE(peers.Join(bob.Id, GameRequestType::DuelInviteCodeJoin, ticket)) << "it has been used";

    const auto codeOfHost = [&]
    { return MatchPeers::In(*host, [] { return MultiplayerMatchmakingManager::Instance()->GetLastInviteCode(); }); };
    EXPECT_TRUE(soon([&] { return codeOfHost().size() == 4; }));
    const std::string code = codeOfHost();
    const auto playersByCode = [&]
    {
        const RigAnswer found =
            ask(bob, "GetCurrentGames", R"("TagFilter":{"Includes":[{"Data":{"MatchID":")" + code + "\"}}]}");
        const Node& games = *found.Body.Find("Games");
        return games.Items().empty() ? "" : WriteJson(*games.Items()[0].Find("PlayerUserIds"));
    };
    EXPECT_TRUE(soon([&] { return playersByCode() == "[\"" + ada.Id + "\"]"; })) << playersByCode();
    EXPECT_TRUE(peers.Join(bob.Id, GameRequestType::DuelInviteCodeJoin, ticketFor(bob)));
    peers.Lose(*host);
    EXPECT_TRUE(soon([&] { return playersByCode() == "[\"" + bob.Id + "\"]"; })) << playersByCode();
}

TEST_F(MatchRegistrationTest, ServesOnWithoutItsBackendAndEndsWhenNobodyComes)
{
    const BackendRig::Player ada = backend.Login("ada");
    ASSERT_TRUE(soon([&] { return !ticketFor(ada).empty(); }));
    backend.Server.reset();
    peers.Ticks(60 * 80);
    EXPECT_FALSE(peers.Server.Quits());
    peers.Ticks(60 * 15);
    EXPECT_TRUE(peers.Server.Quits());
}

} // namespace tarnwick
