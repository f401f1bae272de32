/*
 * Checks the records that the server keeps about its players and shares with the clients. The
 * session is started directly, without a match server, so everybody gets in and the helper join
 * tells the server afterwards who has come. Most tests write or send something on one peer, let
 * ticks pass and read the records on another. They also follow a record through a player's leaving
 * and coming back.
 */
#include "core/foundation/GlobalEventManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/PlayerEvents.h"
#include "tests/match/hub/MatchPeers.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
MultiplayerPlayerInfoManager& players() { return *MultiplayerPlayerInfoManager::Instance(); }

class PlayersTest : public testing::Test
{
protected:
    MatchPeers peers{GameMode::MultiplayerDuel};

    void SetUp() override
    {
        peers.AtServer(
            [&]
            {
                MultiplayerMatchManager::Instance()->SetGameModeString("DuelInvite");
                TheSession().StartServer(peers.Network->Server(), "here");
            });
        peers.Ticks(2);
    }
    void TearDown() override { EXPECT_EQ(peers.Errors(), std::vector<std::string>()); }
    // Introduces the player right after joining, while that connection is still the newest. The id
    // "ada" gets the name "The ada".
    GameApp& join(const std::string& playFabID)
    {
        GameApp& client = *peers.Join(playFabID);
        peers.Introduce(playFabID);
        return client;
    }
};

TEST_F(PlayersTest, EveryPeerKnowsWhatTheServerWrites)
{
    GameApp& ada = join("ada");
    GameApp& bob = join("bob");
    int renamed = 0, added = 0;
    // Both are already known to Bob when he starts to listen. A changed record therefore has to
    // count as renamed and never as added.
    MatchPeers::In(bob,
                   [&]
                   {
                       GlobalEventManager& events = *GlobalEventManager::Instance();
                       events.AddEventListener(GlobalEvents::MultiplayerPlayerNameChanged,
                                               Callback<PlayerInfoState*>([&](PlayerInfoState*) { ++renamed; }));
                       events.AddEventListener(GlobalEvents::MultiplayerPlayerInfoStateAdded,
                                               Callback<MultiplayerPlayerInfoState*>([&](auto) { ++added; }));
                   });
    peers.AtServer(
        [&]
        {
            // Connections are in the order of joining, so Ada is at 0 and Bob at 1. The team index
            // follows the same order here.
            const Connection& ofBob = *TheSession().Connections().at(1);
            EXPECT_EQ(players().GetPlayFabID(ofBob), "bob");
            EXPECT_EQ(players().GetTeamIndex(ofBob), 1);
            players().IncreaseSkillPoints("bob", 3);
            players().SetUpgradeLevel("bob", UpgradeType::Hammer, 2);
            players().IncreaseKillCount("ada");
            // Written straight into the server's record. Bob has to hear of it by the event and
            // also find the new name.
            Found(players().GetPlayerInfoState("ada"))->State()->DisplayName = "Countess";
        });
    peers.Ticks(10);
    MatchPeers::In(bob,
                   [&]
                   {
                       EXPECT_EQ(players().GetPlayerCount(), 2);
                       EXPECT_EQ(players().GetLocalPlayerSkillPoints(), 3);
                       EXPECT_EQ(players().GetUgradeLevel("bob", UpgradeType::Hammer), 2);
                       // An upgrade that he doesn't have is -1.
                       EXPECT_EQ(players().GetUgradeLevel("bob", UpgradeType::Jetpack), -1);
                       EXPECT_TRUE(players().HasMostKills("ada"));
                       EXPECT_FALSE(players().HasMostKills("bob"));
                       std::string name;
                       players().TryGetDisplayName("ada", [&](const std::string& answer) { name = answer; });
                       EXPECT_EQ(name, "Countess");
                   });
    EXPECT_EQ(renamed, 1);
    EXPECT_EQ(added, 0);
    // Bob is the one with the hammer, so the answer is true for Ada.
    MatchPeers::In(ada, [] { EXPECT_TRUE(players().AnyoneHasUpgradeThatIsNotTheLocalPlayer(UpgradeType::Hammer)); });
}

TEST_F(PlayersTest, StrangersHaveNothing)
{
    peers.AtServer(
        []
        {
            EXPECT_EQ(players().GetTeamIndex("nobody"), -1);
            EXPECT_EQ(players().GetSkillPoints(""), 0);
            EXPECT_EQ(players().GetUpgradeDictionary("nobody"), nullptr);
            // True because there are no players at all.
            EXPECT_TRUE(players().HaveAllPlayersConfirmedUpgrades());
            // Neither call may create a record or log an error, which TearDown would notice.
            players().IncreaseSkillPoints("nobody", 3);
            players().MarkPlayerDisconnected("nobody");
            // The question mark would remain if the callback were not called. An unknown player
            // has to get an answer too, with an empty name.
            std::string name = "?";
            players().TryGetDisplayName("nobody", [&](const std::string& answer) { name = answer; });
            EXPECT_EQ(name, "");
        });
}

TEST_F(PlayersTest, WhoComesBackFindsWhatHeHad)
{
    GameApp& ada = join("ada");
    join("bob");
    const auto isHost = [](const char* id) { return Found(players().GetPlayerInfoState(id))->State()->IsHost.Get(); };
    peers.AtServer(
        [&]
        {
            // Nobody has created this game, so the first to arrive is the host.
            EXPECT_TRUE(isHost("ada"));
            EXPECT_FALSE(isHost("bob"));
            players().IncreaseSkillPoints("ada", 5);
            players().SetUpgradeLevel("ada", UpgradeType::BowUnlock, 1);
        });
    const auto colour = [&] {
        return peers.AtServer([] { return Found(players().GetPlayerInfoState("ada"))->State()->FavouriteColor.Get(); });
    };
    // Remembered so that the end of the test can tell whether she keeps the colour or gets a new
    // one.
    const int drawn = colour();
    peers.Lose(ada);
    peers.AtServer(
        [&]
        {
            // Before the match begins, someone who has left doesn't count even among the
            // disconnected. Her points and upgrades are kept nevertheless, as the checks after her
            // return show.
            EXPECT_EQ(players().GetPlayerCount(), 1);
            EXPECT_EQ(players().GetPlayerCountIncludingDisconnects(), 1) << "the match has not begun yet";
            EXPECT_FALSE(players().HasPlayerStateWithUpgrades("ada"));
            EXPECT_TRUE(isHost("bob"));
            EXPECT_EQ(players().GetConnection("ada"), nullptr);
        });
    join("ada");
    peers.AtServer(
        [&]
        {
            EXPECT_EQ(players().GetPlayerCount(), 2);
            // Two records and not three: she gets her old one back, with team 0, five points and
            // her bow.
            EXPECT_EQ(players().GetAllPlayerInfoStates().size(), 2u);
            EXPECT_EQ(players().GetTeamIndex("ada"), 0);
            EXPECT_EQ(players().GetSkillPoints("ada"), 5);
            EXPECT_EQ(players().GetUgradeLevel("ada", UpgradeType::BowUnlock), 1);
            // The role of host has passed to Bob and stays with him when she returns.
            EXPECT_FALSE(isHost("ada"));
        });
    EXPECT_EQ(colour(), drawn);

    join("bob"); // from another game, or after a restart that the server has not noticed yet
    // Bob's first client has not left, so there are three connections for a moment. The players
    // still number two, and he remains the host.
    peers.AtServer(
        [&]
        {
            EXPECT_EQ(players().GetPlayerCount(), 2);
            EXPECT_TRUE(isHost("bob"));
        });
}

TEST_F(PlayersTest, LooksAreTheSendersOwnAndWithinBounds)
{
    join("ada");
    GameApp& bob = join("bob");
    // The model is always 3, and the arguments set the rest. Ticks pass afterwards, so that the
    // server has the wish before anyone reads the record.
    const auto wish = [&](int voice, float pitch, int colour)
    {
        // Sends it to everybody. The others must not mistake it for the server's.
        MatchPeers::In(bob,
                       [&] { ClientCustomizeCharacterEvent::Post(GlobalTargets::Everyone, voice, pitch, 3, colour); });
        peers.Ticks(10);
    };
    // Refers to the server's own record and doesn't copy it, so each call shows the present state.
    const auto record = [&](const char* id) -> const PlayerInfoState&
    { return *peers.AtServer([&] { return players().GetPlayerInfoState(id); })->State(); };
    // Voice and pitch are far too high and get limited, to 8 and 0.35, while model 3 is taken as
    // it is.
    wish(99, 99, 0);
    EXPECT_TRUE(record("bob").HasReceivedCustomizationEvent);
    // The event went to everyone, yet only the record of its sender may change.
    EXPECT_FALSE(record("ada").HasReceivedCustomizationEvent);
    EXPECT_EQ(record("bob").CharacterModelIndex, 3);
    EXPECT_EQ(record("bob").EmoteVoiceID, 8);
    EXPECT_NEAR(record("bob").EmoteVoicePitchAdjustment, 0.35f, 0.001f);
    // A wish for colour 0 leaves the choice to the server, which gives Bob another colour than
    // Ada's.
    const int drawn = record("bob").FavouriteColor;
    EXPECT_NE(drawn, record("ada").FavouriteColor);
    // Colour 0 again must not draw a new one.
    wish(2, 0, 0);
    EXPECT_EQ(record("bob").FavouriteColor, drawn);
    // Wishes for a colour count from 1, since 0 means none, and the record counts from 0. So 5
    // becomes 4.
    wish(2, 0, 5);
    EXPECT_EQ(record("bob").FavouriteColor, 4);
}
} // namespace

} // namespace tarnwick
