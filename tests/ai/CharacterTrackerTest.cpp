#include "ai/CharacterTracker.h"
#include "ai/AIController.h"
#include "tests/ai/SparringTest.h"

namespace tarnwick
{

namespace
{
class CharacterTrackerTest : public SparringTest
{
protected:
    CharacterTracker& all = *CharacterTracker::Instance();
    FirstPersonMover& player = *ring.Player;

    enum class Side
    {
        Enemy,
        Ally,
        Clone
    };
    FirstPersonMover& add(const Vector3& position, Side side = Side::Enemy, EnemyType type = EnemyType::Swordsman1)
    {
        FirstPersonMover& robot = ring.Spawn(type, position);
        robot.Self().SetPosition(position);
        robot.IsPlayerTeam = side != Side::Enemy;
        robot.IsNeutral = side == Side::Clone;
        return robot;
    }
};

TEST_F(CharacterTrackerTest, EverybodyIsCountedOnHisSideUntilHeDies)
{
    EXPECT_FALSE(all.OnlyEnemiesOfTypeRemains(EnemyType::Swordsman1));
    FirstPersonMover &clone = add({1, 0, 5}, Side::Clone), &ally = add({0, 0, 9}, Side::Ally);
    all.ResetEnemySpawnedCount();
    FirstPersonMover &sword = add({0, 0, 20}), &hammer = add({0, 0, 30}, Side::Enemy, EnemyType::Hammer1);
    ring.Frames();
    EXPECT_EQ(all.GetEnemiesSpawnedCount(), 2) << "each says twice that it has come";
    EXPECT_EQ(all.GetEnemyCharacters(), (std::vector<Character*>{&sword, &hammer}));
    EXPECT_EQ(all.GetAllPlayersAndAllies(), (std::vector<Character*>{&player, &ally}));
    EXPECT_EQ(all.GetAllPlayers(), std::vector{&player});
    EXPECT_EQ(all.GetPlayerAlly(), &ally);
    EXPECT_EQ(all.GetNumNonPlayerAlliesAlive(), 1);
    EXPECT_EQ(all.GetClosestPlayerAllyRobot({}), &clone);
    EXPECT_EQ(all.GetLivingCharacterClosestToPoint({0, 0, 30}), &player);
    EXPECT_FALSE(all.OnlyEnemiesOfTypeRemains(EnemyType::Swordsman1));

    hammer.Kill(nullptr, DamageSourceType::None, -1);
    EXPECT_TRUE(all.OnlyEnemiesOfTypeRemains(EnemyType::Swordsman1));
    EXPECT_EQ(all.GetDeadCharacters().size(), 1u);

    sword.Self().SetActive(false);
    EXPECT_TRUE(all.HasLivingEnemies());
    EXPECT_FALSE(all.HasLivingEnabledEnemies());
    sword.SetIgnoreForVictoryCount(true);
    EXPECT_FALSE(all.HasLivingEnemies());

    EXPECT_FALSE(all.AreAllPlayersBelowTheArenaFloor());
    player.Self().SetPosition({0, -20, 0});
    EXPECT_TRUE(all.AreAllPlayersBelowTheArenaFloor());
    all.DestroyAllLivingCharacters();
    ring.Frames();
    EXPECT_EQ(all.GetNumCharactersAlive(), 0);
    EXPECT_EQ(all.GetDistanceToPlayer({}), -1);
}

TEST_F(CharacterTrackerTest, OpponentsAreAwakeAndNotNeutralAndTheEarlierWinsATie)
{
    FirstPersonMover &clone = add({0, 0, 9}, Side::Clone), &first = add({0, 0, 10}), &second = add({0, 0, -10});
    EXPECT_EQ(all.GetClosestLivingActiveOpponentOf(player, false), &first);
    EXPECT_EQ(all.GetClosestLivingActiveOpponentOf(first, false), &player);
    EXPECT_EQ(all.GetClosestLivingActiveOpponentOf(first, true), nullptr);
    EXPECT_EQ(all.GetClosestLivingActiveOpponentOf(clone, false), &first);
    EXPECT_EQ(all.GetClosestLivingAllyTo(first), &second);
    EXPECT_EQ(all.GetClosestLivingAllyTo(first, EnemyType::Hammer1), nullptr);
    EXPECT_EQ(all.GetClosestLivingAllyTo(first, EnemyType::None, EnemyType::Swordsman1), nullptr);

    first.DisableAI();
    EXPECT_EQ(all.GetClosestLivingActiveOpponentOf(player, false), &second);
    second.GetAIController()->IgnoredByOpposingTeam = true;
    EXPECT_EQ(all.GetClosestLivingActiveOpponentOf(player, false), nullptr);
    player.Self().Add<AIController>().SetEnabled(false);
    EXPECT_EQ(all.GetClosestLivingActiveOpponentOf(second, false), &player) << "a person is always awake";
}

TEST_F(CharacterTrackerTest, AnglesAndRangesEndWhereTheySay)
{
    FirstPersonMover &high = add({1, 20, 20}), &aside = add({-5, 0, 20}), &behind = add({0, 0, -8});
    const Object& eye = player.Self();
    EXPECT_EQ(all.GetEnemyAtClosestAngleYInDirection(player, eye, 30), &high);
    EXPECT_EQ(all.GetEnemyAtClosestAngleYInDirection(player, eye, 2), nullptr);
    EXPECT_EQ(all.GetEnemyAtClosestAngleInDirection(player, eye, 60), &aside);
    EXPECT_EQ(all.GetEnemyAtClosestAngleInDirection(player, eye, 10), nullptr);
    EXPECT_EQ(all.GetLivingUprightEnemyInDirection(player, nullptr, {0, 0, 1}, 25, 30), &aside);
    EXPECT_EQ(all.GetLivingUprightEnemyInDirection(player, &aside, {0, 0, 1}, 25, 30), nullptr);

    const Vector3 point(0, 0, -16);
    EXPECT_TRUE(all.GetAllLivingCharactersInRange(point, 8).empty());
    EXPECT_EQ(all.GetLivingUprightNonRiderCharactersAround(point, 8), std::vector{&behind});
}

TEST_F(CharacterTrackerTest, RobotsThatWaitUnseenForALaterActAreNobodysFriendAndAreNotHit)
{
    FirstPersonMover &seen = add({0, 0, 10}), &unseen = add({0, 0, 12});
    EXPECT_EQ(all.GetClosestLivingAllyTo(seen), &unseen);
    unseen.Self().SetActive(false);
    EXPECT_EQ(all.GetClosestLivingAllyTo(seen), nullptr);
    EXPECT_EQ(all.GetLivingUprightEnemyInDirection(player, &seen, {0, 0, 1}, 25, 30), nullptr);
    EXPECT_EQ(all.GetLivingUprightNonRiderCharactersAround(unseen.Position(), 5), std::vector{&seen});
    EXPECT_EQ(all.GetAllLivingCharactersInRange(unseen.Position(), 5), std::vector<Character*>{&seen});
}
} // namespace

} // namespace tarnwick
