/*
 * Checks how a match server treats its clients: whom it lets in, who counts as the host, whose
 * orders it follows and when armour reaches a robot. SetUp replaces the backend by a function that
 * reads the identity from the ticket, so joining as "ada" makes a client Ada. The tests act on one
 * peer through MatchPeers, let ticks pass and then look at another peer. Every test also fails if
 * any peer has logged an error, except for what a client logged before Lose took it away.
 */
#include "match/hub/MatchServer.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "flow/LevelManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/GameFlow1v1Manager.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/MatchEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/match/hub/MatchPeers.h"
#include "ui/debug/DebugManager.h"
#include "upgrades/ArmorManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
MultiplayerMatchManager& match() { return *MultiplayerMatchManager::Instance(); }
MultiplayerPlayerInfoManager& playersOfMatch() { return *MultiplayerPlayerInfoManager::Instance(); }

/// A private duel, run by a match server.
class MatchServerTest : public testing::Test
{
protected:
    MatchPeers peers{GameMode::MultiplayerDuel};

    void SetUp() override
    {
        GameVersionManager::SetMultiplayerServerBuild(peers.Server);
        peers.AtServer(
            [&]
            {
                MatchServerSettings& settings = MatchServer::Settings();
                settings.Listen = [this] { return peers.Network->Server(); };
                settings.Identify = [](const ConnectProtocolToken& token, const auto& whenKnown)
                {
                    // The ticket "ada" gives a player with the id and the name "ada". The ticket
                    // "forged ada" gives no identity, and the server has to refuse it.
                    const std::string& name = token.MatchMakingTicket;
                    whenKnown(name.starts_with("forged") ? std::nullopt : std::optional(PlayerIdentity{name, name}));
                };
                // Makes Ada's admin commands count, while Bob's don't.
                settings.Administrators = {"ada"};
                match().SetGameModeString("DuelInvite");
                match().Server().Listen();
            });
        peers.Ticks(20);
    }
    void TearDown() override { EXPECT_EQ(peers.Errors(), std::vector<std::string>()); }
    // Having loaded a level is not enough, it also has to be the single one from the list of
    // MatchPeers.
    static bool isInLevel(GameApp& peer)
    {
        return MatchPeers::In(
            peer, []
            { return match().HasLoadedCurrentLevel() && LevelManager::Instance()->GetLastSpawnedLevelID() == "Pit"; });
    }
};

TEST_F(MatchServerTest, LetsInTwoWhoAreWhoTheySayAndLeadsThemToItsLevel)
{
    EXPECT_FALSE(peers.Join("forged ada"));
    // Cleo's ticket is good, but she asks for a random duel and this server runs one by
    // invitation. Further down she asks for the right kind and is refused because two are already
    // in.
    EXPECT_FALSE(peers.Join("cleo", GameRequestType::RandomDuel));
    GameApp* ada = peers.Join("ada", GameRequestType::DuelInviteCodeCreate);
    GameApp* bob = peers.Join("bob");
    ASSERT_TRUE(ada && bob);
    EXPECT_FALSE(peers.Join("cleo"));
    EXPECT_TRUE(peers.Until([&] { return isInLevel(*ada) && isInLevel(*bob) && isInLevel(peers.Server); }));
    const auto isDressed = [&]
    {
        return peers.AtServer(
            []
            {
                return playersOfMatch().HasPlayerStateWithUpgradesAndCustomization("ada") &&
                       playersOfMatch().HasPlayerStateWithUpgradesAndCustomization("bob");
            });
    };
    // Upgrades and looks may arrive later than the level, so they get two more seconds.
    EXPECT_TRUE(peers.Until(isDressed, 2));

    std::vector<std::string> gone;
    peers.AtServer(
        [&]
        {
            // Added after both have joined, so the list holds only those who leave from now on.
            GlobalEventManager::Instance()->AddEventListener(
                GlobalEvents::PlayerDisconnected,
                Callback<std::string>([&](const std::string& playFabID) { gone.push_back(playFabID); }));
        });
    peers.Lose(*ada);
    EXPECT_EQ(gone, std::vector<std::string>{"ada"});
    EXPECT_TRUE(MatchPeers::In(*ada, [] { return match().HasClientDisconnected(); }));
    // The place of a lost player is free again, at least for herself. The count then has to be 2,
    // without the lost connection.
    EXPECT_TRUE(peers.Join("ada"));
    peers.AtServer([] { EXPECT_EQ(playersOfMatch().GetPlayerCount(), 2); });
}

TEST_F(MatchServerTest, WhoeverEntersASecondTimeEndsTheFirstConnection)
{
    // The declarations run from left to right, so Ada enters, then Bob, then Ada again. The third
    // is let in although two are there, because she takes her own place.
    GameApp *first = peers.Join("ada"), *bob = peers.Join("bob"), *second = peers.Join("ada");
    ASSERT_TRUE(first && bob && second);
    const auto isIn = [](GameApp& peer) { return MatchPeers::In(peer, [] { return TheSession().IsConnected(); }); };
    EXPECT_TRUE(peers.Until([&] { return !isIn(*first); }, 1));
    EXPECT_TRUE(isIn(*second) && isIn(*bob));
    peers.AtServer([] { EXPECT_EQ(playersOfMatch().GetPlayerCount(), 2); });
    // One more second shows that the end of the first connection doesn't take the second along,
    // although both belong to the same id.
    peers.Ticks(60);
    EXPECT_TRUE(isIn(*second));

    // A connection that is gone before the backend has answered ends none, and doesn't protect any from being ended.
    MatchServerSettings::Introduction late;
    // Keeps the server's callback instead of calling it, so that the test decides when the answer
    // comes. Once it is set, the server has asked.
    peers.AtServer(
        [&] { MatchServer::Settings().Identify = [&](const auto&, const auto& whenKnown) { late = whenKnown; }; });
    // Join would wait for an answer that the test holds back, so this only asks.
    GameApp& hasty = peers.Ask("ada");
    ASSERT_TRUE(peers.Until([&] { return bool(late); }));
    peers.Lose(hasty);
    // The answer names Ada, whose second connection is still in use, but it belongs to a client
    // that has left. It must not replace the living connection.
    peers.AtServer([&] { late(PlayerIdentity{"ada", "ada"}); });
    peers.Ticks(10);
    EXPECT_TRUE(isIn(*second));
    peers.AtServer([] { match().Server().SendAway("ada"); });
    EXPECT_TRUE(peers.Until([&] { return !isIn(*second); }, 1)) << "someone who is banned has to leave";
}

TEST_F(MatchServerTest, WhoHasMadeTheGameIsItsHost)
{
    constexpr GameRequestType creates = GameRequestType::DuelInviteCodeCreate;
    // Bob comes first but only joins. Ada comes later and creates, so the order of arrival can't
    // be what makes her the host.
    GameApp* bob = peers.Join("bob");
    GameApp* ada = peers.Join("ada", creates);
    ASSERT_TRUE(ada && bob);
    // Joins the ids of all hosts, so two at the same time would give "adabob" and none would give
    // an empty text.
    const auto host = [&]
    {
        return peers.AtServer(
            []
            {
                std::string hosts;
                for (const char* id : {"ada", "bob"})
                    if (Found(playersOfMatch().GetPlayerInfoState(id))->State()->IsHost)
                        hosts += id;
                return hosts;
            });
    };
    EXPECT_EQ(host(), "ada");
    // While she is away the other player is host, and she gets the role back when she returns.
    peers.Lose(*ada);
    EXPECT_EQ(host(), "bob");
    EXPECT_TRUE(peers.Join("ada", creates));
    EXPECT_EQ(host(), "ada");
    // Now Bob leaves and comes back with the same request as Ada. Her game already exists, so his
    // claim changes nothing.
    peers.Lose(*bob);
    EXPECT_TRUE(peers.Join("bob", creates));
    EXPECT_EQ(host(), "ada") << "Bob only says so";
}

TEST_F(MatchServerTest, TakesOrdersByTheirSender)
{
    GameApp *ada = peers.Join("ada"), *bob = peers.Join("bob");
    const auto confirmed = [&](const char* id)
    { return peers.AtServer([&] { return playersOfMatch().HasConfirmedUpgrades(id); }); };
    const auto isLogging = [&]
    { return peers.AtServer([] { return DebugManager::Instance()->IsServerLoggingEnabled(); }); };
    const auto watches = [&](const char* id)
    { return peers.AtServer([&] { return MultiplayerSpectateManager::Instance()->IsSpectatingAdmin(id); }); };
    // Sends both commands from the given client without asking whether it may. The server has to
    // decide that by the sender.
    const auto command = [&](GameApp& from)
    {
        using enum BattleRoyaleAdminCommandType;
        for (const auto type : {TurnOnServerLogging, ForcePlayerToSpectate})
            MatchPeers::In(from, [&] { match().TryDispatchAdminCommand(type); });
        peers.Ticks(10);
    };
    // Both players are choosing their upgrades.
    const auto isChoosing = []
    {
        // There may be no duel yet while the players are still on their way to the level.
        const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
        return duel && duel->IsProgress(MatchProgress1v1::SelectingUpgrades);
    };
    ASSERT_TRUE(peers.Until([&] { return peers.AtServer(isChoosing); }));
    // Goes to everyone, but may confirm only the upgrades of its sender. Ada has to remain
    // unconfirmed.
    MatchPeers::In(*bob, [] { UpgradeSelectionCompleteEvent::Post(GlobalTargets::Everyone); });
    peers.Ticks(10);
    EXPECT_TRUE(confirmed("bob"));
    EXPECT_FALSE(confirmed("ada"));
    // Bob has to try first. Logging is a state of the whole server, so after Ada's command nobody
    // could see whether his was ignored.
    command(*bob);
    EXPECT_FALSE(isLogging() || watches("bob"));
    command(*ada);
    EXPECT_TRUE(isLogging() && watches("ada"));
}

TEST_F(MatchServerTest, ArmourWaitsForItsRobotAndForNoOther)
{
    GameApp& ada = *peers.Join("ada");
    ASSERT_TRUE(peers.Until([&] { return isInLevel(ada) && isInLevel(peers.Server); }));
    peers.Ticks(10); // the server knows about it, and does not send her any outdated armour
    // Counts on Ada's client, not on the server.
    int fitted = 0;
    MatchPeers::In(ada,
                   [&]
                   {
                       GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MultiplayerArmorApplied,
                                                                        Callback<>([&] { ++fitted; }));
                   });
    // Creates the robot and sends its armour in the same step, so a client can hear of the armour
    // before it has the robot. If the robot dies at once, the client may never get to see it.
    const auto spawn = [&](bool dies)
    {
        return peers.AtServer(
            [&]
            {
                auto& robot = *TheSession()
                                   .Instantiate(EntityTemplateTable::Mech_Swordsman1, Placement({0, 2, 0}))
                                   .Find<FirstPersonMover>();
                robot.GetState()->IsAIControlled = true;
                ArmorManager::Instance()->SendArmorAppliedInMultiplayerEvent(robot.GetNetworkID());
                if (dies)
                    robot.Self().Destroy();
                return robot.GetNetworkID();
            });
    };
    const NetworkId living = spawn(false);
    peers.Ticks(30);
    // A robot has the same network id on every peer, so this works on the server and on the
    // client. It is false as long as the peer has no such robot.
    const auto isArmoured = [&](NetworkId id)
    {
        const Character* robot = CharacterTracker::Instance()->GetCharacterWithNetworkID(id);
        return robot && ArmorManager::Instance()->HasAnyArmor(robot);
    };
    EXPECT_TRUE(peers.AtServer([&] { return isArmoured(living); }));
    EXPECT_TRUE(MatchPeers::In(ada, [&] { return isArmoured(living); }));
    EXPECT_EQ(fitted, 1);
    // The count must stay at 1: armour for the dead robot is neither fitted to the living one nor
    // reported as an error, which TearDown would notice.
    spawn(true);
    peers.Ticks(30);
    EXPECT_EQ(fitted, 1);
}
} // namespace

} // namespace tarnwick
