/*
 * Tests how upgrades are bought in a duel between a client that orders and a server that decides.
 * Peer 0 is the server and peers 1 and 2 are clients, and code run through Match.In sees the
 * singletons of that peer. A client takes the cost off its own points as soon as it orders, then
 * waits for the server's answer. The tests therefore compare what the client believes with what
 * the server has recorded, and let match time pass in between.
 */
#include "editor/challenges/ChallengeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerLoginManager.h"
#include "tests/match/StageMatch.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A duel whose first client plays as "ada". The second client has joined without being a player.
struct PurchaseTest : testing::Test
{
    using enum UpgradeType;
    StageMatch Match{2, GameMode::MultiplayerDuel};

    PurchaseTest()
    {
        Match.In(0, [&] { players().AddPlayer(*TheSession().Connections()[0], {"ada", "Ada"}); });
        // The client has to log in under the same ID that the server has just registered, or its
        // shop would not find its own points.
        Match.In(1, [] { MultiplayerLoginManager::Instance()->OnLoggedIn("ada"); });
        give(6);
    }
    void TearDown() override
    {
        for (int peer : {0, 1, 2})
            EXPECT_EQ(Match[peer].Own.Errors, std::vector<std::string>());
    }
    static MultiplayerPlayerInfoManager& players() { return *MultiplayerPlayerInfoManager::Instance(); }
    static UpgradeManager& shop() { return *UpgradeManager::Instance(); }
    /// Returns the points that the client sees.
    int points()
    {
        return Match.In(1, [] { return shop().GetAvailableSkillPoints(); });
    }
    // Adds points at the server and waits until the client sees the new total, so a test starts
    // with both sides agreed. It waits for an exact sum, so no order may be on its way meanwhile.
    void give(int more)
    {
        const int before = points();
        Match.In(0, [&] { players().IncreaseSkillPoints("ada", more); });
        ASSERT_TRUE(Match.Until([&] { return points() == before + more; }));
    }
    // Returns whether the client's own shop let the order go out. The server's answer comes later
    // and shows in has().
    bool order(UpgradeType kind, int level = 1)
    {
        return Match.In(
            1, [&] { return shop().TryRequestMultiplayerUpgradeFromServer(*shop().GetUpgrade(kind, level), false); });
    }
    int has(int peer, UpgradeType kind)
    {
        return Match.In(peer, [&] { return shop().GetPlayerUpgradeLevel(kind, "ada"); });
    }
};
} // namespace

TEST_F(PurchaseTest, PointsAreSpentAtOnceAndTheServerHasTheLastWord)
{
    const int cost = Match.In(1, [] { return shop().GetUpgrade(Dash, 1)->GetSkillPointCost(); });
    ASSERT_GT(cost, 0);
    EXPECT_TRUE(order(Dash));
    EXPECT_FALSE(order(Dash)) << "it is on its way";
    EXPECT_EQ(points(), 6 - cost);
    EXPECT_TRUE(Match.Until([&] { return has(1, Dash) == 1; }));
    Match.RunFor(0.2);
    // The server has confirmed by now, and the cost must not be taken a second time.
    EXPECT_EQ(points(), 6 - cost);

    // When the order arrives, the player can no longer afford it.
    EXPECT_TRUE(order(KickUnlock));
    // The client has 6 - cost points left, and this change brings the server's count to exactly 0:
    // if Dash cost 1, 5 points would remain and 5 be taken.
    Match.In(0, [&] { players().IncreaseSkillPoints("ada", cost - 6); });
    Match.RunFor(1);
    EXPECT_EQ(has(0, KickUnlock), 0);
    // The client still holds back the price of the pending order, so its count falls below zero
    // until the order lapses.
    EXPECT_LT(points(), 0);
    Match.RunFor(5);
    EXPECT_EQ(points(), 0) << "what was refused costs nothing";
}

TEST_F(PurchaseTest, NobodyBuysWhatDoesNotExistOrForSomebodyElse)
{
    // Posts the events directly, past the checks of the client's shop, to see that the server
    // itself turns down a level too high, a negative level and an unknown upgrade.
    for (int client : {1, 2})
        for (const auto& [kind, level] : {std::pair{Dash, 99}, std::pair{Dash, -1}, std::pair{UpgradeType(4711), 1}})
            Match.In(client, [&] { ClientSelectedUpgradeEvent::Post(GlobalTargets::Everyone, kind, level); });
    // This order would be valid from a player, but the second client is none. Ada must neither pay
    // for it nor receive it.
    Match.In(2, [&] { ClientSelectedUpgradeEvent::Post(GlobalTargets::Everyone, Dash, 1); });
    Match.RunFor(0.5);
    EXPECT_EQ(points(), 6);
    EXPECT_EQ(has(0, Dash), 0);
}

TEST_F(PurchaseTest, SlowMotionIsNotForSaleWhereTimeCannotSlowDownAndNothingRequiresIt)
{
    Match.In(0, [] { players().SetUpgradeLevel("ada", BowUnlock, 1); });
    ASSERT_TRUE(Match.Until([&] { return has(1, BowUnlock) == 1; }));
    EXPECT_FALSE(order(AimTime));
    // SeekingArrows can be ordered although AimTime has just been refused, so it must not depend
    // on it in this mode.
    EXPECT_TRUE(order(SeekingArrows));
}

TEST_F(PurchaseTest, OfTwoWhoOrderTheSameWeaponOneGetsItAndTheOtherCanChooseAgain)
{
    Match.In(0, [&] { players().AddPlayer(*TheSession().Connections()[1], {"bob", "Bob"}); });
    Match.In(2, [] { MultiplayerLoginManager::Instance()->OnLoggedIn("bob"); });
    Match.In(0, [&] { players().IncreaseSkillPoints("bob", 6); });
    const auto pointsOfBob = [&] { return Match.In(2, [] { return shop().GetAvailableSkillPoints(); }); };
    ASSERT_TRUE(Match.Until([&] { return pointsOfBob() == 6; }));
    // Each peer has its own ChallengeManager, so the challenge is set on all three; otherwise the
    // clients and the server would apply different rules.
    for (int peer : {0, 1, 2})
        Match.In(peer, [] { ChallengeManager::Instance()->SetActiveCoopChallenge("SpecialistsCoop"); });
    Match.In(0,
             []
             {
                 for (const char* player : {"ada", "bob"})
                     players().SetUpgradeLevel(player, SwordUnlock, 0); // nobody starts this challenge with a sword
             });
    Match.RunFor(0.5);
    const auto orderForBob = [&](UpgradeType kind)
    {
        return Match.In(2, [&]
                        { return shop().TryRequestMultiplayerUpgradeFromServer(*shop().GetUpgrade(kind, 1), false); });
    };
    // Both orders go out before any match time passes, so neither client knows of the other's and
    // both shops agree. The server has to settle it.
    EXPECT_TRUE(order(Hammer) && orderForBob(Hammer));
    EXPECT_TRUE(Match.Until([&] { return has(1, Hammer) == 1; }));
    Match.RunFor(0.5);
    EXPECT_EQ(Match.In(0, [] { return shop().GetPlayerUpgradeLevel(Hammer, "bob"); }), 0);
    EXPECT_EQ(pointsOfBob(), 6);
    // Bob's client now knows that Ada has the hammer and refuses by itself. His points are back,
    // so the spear is within reach.
    EXPECT_FALSE(orderForBob(Hammer));
    EXPECT_TRUE(orderForBob(SpearUnlock));
    EXPECT_TRUE(
        Match.Until([&] { return Match.In(0, [] { return shop().GetPlayerUpgradeLevel(SpearUnlock, "bob"); }) == 1; }));
    EXPECT_TRUE(order(Hammer, 2)) << "nobody else has it";
}

TEST_F(PurchaseTest, WhatIsTakenFromOthersNeverLowersALevel)
{
    Match.In(
        0,
        [&]
        {
            players().SetUpgradeLevel("ada", Dash, 2);
            shop().GetUpgrade(KickUnlock, 1)->CanBeTransferredInMultiplayer = false;
            // Just one entry may take effect. Dash 1 is below the level she has, KickUnlock has
            // been barred from transfer, and level 99 of BowUnlock does not exist, which leaves
            // BowUnlock 1.
            const std::vector<UpgradeTypeAndLevel> bundle{{Dash, 1}, {KickUnlock, 1}, {BowUnlock, 1}, {BowUnlock, 99}};
            shop().TransferUpgradesToPlayerAsMultiplayerServer("ada", bundle);
        });
    EXPECT_EQ(has(0, Dash), 2);
    EXPECT_EQ(has(0, KickUnlock), 0);
    EXPECT_EQ(has(0, BowUnlock), 1);
    Match.In(
        0,
        [&] {
            // Adding, unlike transferring, pays no heed to CanBeTransferredInMultiplayer, which is
            // still false here.
            shop().AddUpgradesToPlayerAsMultiplayerServer("ada", std::vector<UpgradeTypeAndLevel>{{KickUnlock, 1}});
        });
    EXPECT_EQ(has(0, KickUnlock), 1);
}

} // namespace tarnwick
