#include "ai/CharacterTracker.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/GameFlow1v1Manager.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "net/schema/CustomGameEvents.h"
#include "net/schema/MatchEvents.h"
#include "net/schema/PlayerEvents.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/match/hub/MatchPeers.h"
#include "tests/runner/Apart.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// A server that runs a duel in a real arena, and the players who join it.
class DuelMatchTest : public testing::Test
{
protected:
    MatchPeers peers{GameMode::MultiplayerDuel, MatchPeers::Levels::Own};

    void SetUp() override { peers.Serve("Normal", "Señor "); }
    void TearDown() override { EXPECT_EQ(peers.Errors(), std::vector<std::string>()); }

    template <class F>
    auto atServer(F&& call)
    {
        return peers.AtServer(
            [&]
            {
                GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
                return duel ? call(*duel) : decltype(call(*duel))();
            });
    }
    bool reaches(MatchProgress1v1 progress, double seconds = 12)
    {
        return peers.Until(
            [&] { return atServer([&](GameFlow1v1Manager& duel) { return duel.IsProgress(progress); }); }, seconds);
    }
    const PlayerInfoState* record(const std::string& id)
    {
        return peers.AtServer([&]() -> const PlayerInfoState*
                              { return MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(id)->State(); });
    }
    Found<FirstPersonMover> robotOf(const std::string& id)
    {
        return peers.AtServer(
            [&] {
                return dynamic_cast<FirstPersonMover*>(
                    CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(id));
            });
    }
    static void confirm(GameApp& who)
    {
        MatchPeers::In(who, [] { UpgradeSelectionCompleteEvent::Post(GlobalTargets::Everyone); });
    }
    void fight(GameApp& ada, GameApp& bob)
    {
        ASSERT_TRUE(reaches(MatchProgress1v1::SelectingUpgrades));
        confirm(ada), confirm(bob);
        ASSERT_TRUE(reaches(MatchProgress1v1::Fighting));
        EXPECT_GT(robotOf("ada")->Position().Y, -1) << "they stand in the arena";
    }
    void fell(const std::string& victim, const std::string& killer)
    {
        FirstPersonMover *down = robotOf(victim), *up = robotOf(killer);
        ASSERT_TRUE(down && up);
        peers.AtServer([&] { down->Kill(up, DamageSourceType::Sword, 1); });
    }
    /// The player gets a new robot, and spends no points.
    void comesBack(const std::string& id, GameApp& who)
    {
        ASSERT_TRUE(peers.Until([&] { return robotOf(id); }));
        confirm(who);
        ASSERT_TRUE(peers.Until([&] { return robotOf(id)->HasConstructionFinished(); }));
    }
};

TEST_F(DuelMatchTest, LastsUntilOneHasNoCloneLeftAndBeginsAnewWhenBothWantIt)
{
    GameApp* ada = peers.Join("ada", GameRequestType::RandomDuel);
    peers.Ticks(60);
    EXPECT_TRUE(atServer([](GameFlow1v1Manager& duel) { return duel.IsProgress(MatchProgress1v1::NotStarted); }));
    EXPECT_FALSE(robotOf("ada")) << "she waits";
    constexpr int chosenColour = 7;
    peers.AtServer(
        [&] {
            MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState("ada")->State()->FavouriteColor = chosenColour;
        });
    GameApp* bob = peers.Join("bob", GameRequestType::RandomDuel);
    ASSERT_TRUE(ada && bob && reaches(MatchProgress1v1::SelectingUpgrades));
    EXPECT_EQ(record("ada")->FavouriteColor, chosenColour);
    EXPECT_EQ(record("ada")->NumClones, 3);
    EXPECT_EQ(record("ada")->SkillPoints, 4);

    fell("bob", "ada"); // inside the spawn booth
    ASSERT_TRUE(peers.Until([&] { return robotOf("bob"); }));
    EXPECT_EQ(record("bob")->NumClones, 3);
    confirm(*ada);
    peers.Ticks(120);
    EXPECT_TRUE(robotOf("ada")->GetState()->IsWaitingForConstruction) << "nobody begins before the other";
    fight(*ada, *bob);
    for (int left : {2, 1, 0})
    {
        fell("bob", "ada");
        peers.Ticks(5);
        EXPECT_EQ(record("bob")->NumClones, left);
        EXPECT_EQ(record("bob")->SkillPoints, 7 - left);
        comesBack("bob", *bob);
    }
    fell("bob", "ada");
    ASSERT_TRUE(reaches(MatchProgress1v1::MatchSettled, 1));
    peers.Ticks(20);
    const auto hasWon = [](GameApp& who)
    { return MatchPeers::In(who, [] { return GameFlow1v1Manager::Instance()->IsLocalPlayerTheWinner(); }); };
    EXPECT_TRUE(hasWon(*ada));
    EXPECT_FALSE(hasWon(*bob));
    MatchPeers::In(*bob, [] { EXPECT_EQ(GameFlow1v1Manager::Instance()->GetWinnerName(), "Señor ada"); });

    const auto wantAnother = [](GameApp& who)
    { MatchPeers::In(who, [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); }); };
    wantAnother(*ada), wantAnother(*ada);
    peers.Ticks(30);
    EXPECT_TRUE(atServer([](GameFlow1v1Manager& duel) { return duel.IsMatchSettled(); })) << "one vote each";
    EXPECT_EQ(record("ada")->Kills, 5);
    wantAnother(*bob);
    fight(*ada, *bob);
    EXPECT_EQ(record("bob")->NumClones, 3);
    EXPECT_EQ(record("ada")->Kills, 0);

    // Their names look the same once reduced to ASCII, and the panels ask for the winner as soon as the match is over.
    peers.AtServer(
        []
        {
            for (MultiplayerPlayerInfoState* player :
                 MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
            {
                player->State()->DisplayName = player->State()->PlayFabID == "ada" ? "小明" : "小红";
                player->State()->NumClones = 0;
            }
        });
    peers.Ticks(20);
    fell("ada", "bob");
    const auto hearsOfEnd = [](GameApp& who)
    { return MatchPeers::In(who, [] { return GameFlow1v1Manager::Instance()->IsMatchSettled(); }); };
    for (GameApp* who : {ada, bob})
    {
        ASSERT_TRUE(peers.Until([&] { return hearsOfEnd(*who); }, 1));
        EXPECT_EQ(hasWon(*who), who == bob);
    }
    MatchPeers::In(*ada, [] { EXPECT_EQ(GameFlow1v1Manager::Instance()->GetWinnerName(), "小红"); });
    peers.Ticks(30);
    EXPECT_TRUE(atServer([](GameFlow1v1Manager& duel) { return duel.IsMatchSettled(); })) << "each vote counts once";
}

TEST_F(DuelMatchTest, ALeaverIsReplacedBeforeTheFightAndLosesInIt)
{
    GameApp* ada = peers.Join("ada", GameRequestType::RandomDuel);
    GameApp* bob = peers.Join("bob", GameRequestType::RandomDuel);
    ASSERT_TRUE(ada && bob && reaches(MatchProgress1v1::SelectingUpgrades));
    peers.Lose(*bob);
    ASSERT_TRUE(reaches(MatchProgress1v1::NotStarted, 1));
    GameApp* cleo = peers.Join("cleo", GameRequestType::RandomDuel);
    ASSERT_TRUE(cleo);
    EXPECT_FALSE(peers.Join("bob", GameRequestType::RandomDuel)) << "his place is taken";
    EXPECT_EQ(peers.AtServer([] { return MultiplayerPlayerInfoManager::Instance()->GetPlayFabIDOfOtherPlayer("ada"); }),
              "cleo")
        << "the commentators compare ada with cleo";
    fight(*ada, *cleo);
    fell("ada", "cleo");
    peers.Ticks(30);
    peers.Lose(*cleo);
    ASSERT_TRUE(reaches(MatchProgress1v1::MatchSettled, 1));
    peers.Ticks(20);
    MatchPeers::In(*ada, [] { EXPECT_TRUE(GameFlow1v1Manager::Instance()->IsLocalPlayerTheWinner()); });

    MatchPeers::In(*ada, [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); });
    ASSERT_TRUE(reaches(MatchProgress1v1::NotStarted, 1)) << "who is not there has no vote";
    cleo = peers.Join("cleo", GameRequestType::RandomDuel);
    ASSERT_TRUE(cleo && reaches(MatchProgress1v1::SelectingUpgrades)) << "and may come back";
    peers.Lose(*cleo);
    peers.Lose(*ada);
    EXPECT_TRUE(peers.Until([&] { return peers.AtServer([] { return !TheSession().IsRunning(); }); }, 25))
        << "a server without players ends";
}

TEST_F(DuelMatchTest, NobodyIsPraisedWhenBothFallTogether)
{
    GameApp* ada = peers.Join("ada", GameRequestType::RandomDuel);
    GameApp* bob = peers.Join("bob", GameRequestType::RandomDuel);
    ASSERT_TRUE(ada && bob);
    fight(*ada, *bob);
    const Found<FirstPersonMover> robots[] = {robotOf("ada"), robotOf("bob")};
    peers.AtServer(
        [&]
        {
            for (MultiplayerPlayerInfoState* player :
                 MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
                player->State()->NumClones = 0;
            for (FirstPersonMover* robot : robots)
                robot->Kill(nullptr, DamageSourceType::Lava, 1);
        });
    ASSERT_TRUE(reaches(MatchProgress1v1::MatchSettled, 1));
    peers.Ticks(240);
    MatchPeers::In(*ada,
                   []
                   {
                       EXPECT_TRUE(GameFlow1v1Manager::Instance()->NobodyWon());
                       for (const char* number : {"0", "1", "2"})
                           EXPECT_EQ(SpeechAudioManager::Instance()->GetPlayCount(
                                         std::string("Killed1v1_MatchOverOpponentCloneless-") + number),
                                     0);
                   });
}

TEST_F(DuelMatchTest, AHostWhoHasMissedTheRulesHoldsUpNoOtherDuel)
{
    peers.AtServer([] { MultiplayerMatchManager::Instance()->SetGameModeString("DuelInvite"); });
    GameApp* ada = peers.Join("ada", GameRequestType::DuelInviteCodeCreate);
    ASSERT_TRUE(ada);
    peers.Lose(*ada);
    GameApp *bob = peers.Join("bob"), *cleo = peers.Join("cleo");
    ASSERT_TRUE(bob && cleo && reaches(MatchProgress1v1::SelectingUpgrades));
    confirm(*bob), confirm(*cleo);
    ASSERT_TRUE(reaches(MatchProgress1v1::Fighting));
    peers.Lose(*cleo);
    ada = peers.Join("ada");
    ASSERT_TRUE(ada);
    for (GameApp* player : {ada, bob})
        MatchPeers::In(*player, [] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone); });
    EXPECT_TRUE(reaches(MatchProgress1v1::SelectingUpgrades));
}
} // namespace

} // namespace tarnwick
