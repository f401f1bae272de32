#include "ai/EscortSlotTracker.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "story/space/ai/BattleCruiserAIController.h"
#include "story/space/weapons/BattleCruiserProjectileWeapon.h"
#include "tests/story/space/SpaceTest.h"

namespace tarnwick
{

namespace
{
struct ShipAITest : SpaceTest
{
    ShipAITest() { ship.MakeImmuneToDamage(); }

    /// Counts until the test ends.
    void countShots(Event<BattleCruiserAIController*> event)
    {
        GlobalEventManager::Instance()->AddEventListener(
            event, Callback<BattleCruiserAIController*>([this](BattleCruiserAIController* who)
                                                        { Shots.emplace_back(who, space.Time.Now); }));
    }
    std::vector<std::pair<BattleCruiserAIController*, double>> Shots;
};

TEST_F(ShipAITest, ShipsTurnToTheirOpponentComeNearerAndTakeTurns)
{
    countShots(GlobalEvents::AIFiredLaser);
    std::vector<BattleCruiserController*> enemies;
    for (const float side : {-60.0f, 60.0f})
    {
        enemies.push_back(&space.Spawn(EnemyType::BattleCruiser, {side, 0, 420}, true));
        enemies.back()->Self().SetEuler({0, side, 0}); // they look in other directions
        enemies.back()->Find<BattleCruiserAIController>()->GlobalFireLaserCooldown = {1.5f, 1.5f};
    }
    space.RunFor(12);
    for (const BattleCruiserController* enemy : enemies)
    {
        EXPECT_LT(AngleBetween(enemy->Forward(), ship.Position() - enemy->Position()), 25);
        EXPECT_LT(Distance(enemy->Position(), ship.Position()), 330);
    }
    ASSERT_GT(Shots.size(), 3u);
    for (size_t i = 1; i < Shots.size(); ++i)
        EXPECT_TRUE(Shots[i].first == Shots[i - 1].first || Shots[i].second - Shots[i - 1].second > 1.45);
}

TEST_F(ShipAITest, NobodyFiresAtWhatIsBehindHim)
{
    countShots(GlobalEvents::AIFiredLaser);
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiser, {0, 0, 200}, true);
    enemy.Self().SetEuler({});
    enemy.RotationPerCursorMovement = 0;
    space.RunFor(6);
    EXPECT_TRUE(Shots.empty());
}

TEST_F(ShipAITest, ABurstEndsWhenItsTargetIsOutOfSight)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserGatling, {0, 0, 200}, true);
    enemy.Self().SetEuler({0, 180, 0});
    const auto isFiring = [&]
    {
        return std::ranges::any_of(enemy.Self().AllBelow<BattleCruiserGatlingGun>(),
                                   [](const BattleCruiserGatlingGun* gun) { return gun->IsFiringWeapon(); });
    };
    ASSERT_TRUE(space.RunUntil(isFiring, 12));
    enemy.Self().SetEuler({});
    enemy.RotationPerCursorMovement = 0;
    space.RunFor(0.2f);
    EXPECT_FALSE(isFiring());
}

TEST_F(ShipAITest, TheLongerWaitComesAfterTheFourthMissileAndThenAfterEveryThird)
{
    countShots(GlobalEvents::AIFiredMissile);
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserMissiles, {0, 0, 500}, false);
    auto& ai = *enemy.Find<BattleCruiserAIController>();
    ai.NumMissilesBeforeLongerWait = 3;
    ai.MissileWaitTime = {0.2f, 0.2f}, ai.LongerMissileWaitTime = {1, 1};
    ai.SetEnabled(true);
    space.RunFor(5);
    std::string waits;
    for (size_t i = 1; i < std::min<size_t>(Shots.size(), 9); ++i)
        waits += Shots[i].second - Shots[i - 1].second > 0.9 ? 'L' : 's';
    EXPECT_EQ(waits, "sssLssLs");
}

TEST_F(ShipAITest, ARamFliesIntoItsOpponentAndPastHim)
{
    const BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserRam, {0, 0, 300}, true);
    EXPECT_TRUE(space.RunUntil([&] { return shieldOf(ship).GetShieldPower() < 0.6f; }, 20));
    // Both shields lose power, but the enemy's ship is designed for it.
    EXPECT_LT(shieldOf(enemy).GetShieldPower(), 1);
    EXPECT_GT(shieldOf(enemy).GetShieldPower(), shieldOf(ship).GetShieldPower());
}

TEST_F(ShipAITest, ASniperKeepsItsDistance)
{
    BattleCruiserController& enemy = space.Spawn(EnemyType::BattleCruiserSniper, {0, 0, 100}, true);
    space.RunFor(8);
    EXPECT_GT(Distance(enemy.Position(), ship.Position()), 200);
}

TEST_F(ShipAITest, EscortsTakeTheirPlacesRoundTheLargerShip)
{
    BattleCruiserController& leader = space.Spawn(EnemyType::BattleCruiserMissiles, {0, 0, 500});
    std::vector<BattleCruiserController*> escorts;
    for (const float side : {-90.0f, 110.0f})
        escorts.push_back(&space.Spawn(EnemyType::AntiMissileEscortShip, {side, 20, 560}, true));
    space.RunFor(20);
    EXPECT_EQ(leader.GetEscortSlotTracker().GetNumEscortCharacters(), 2);
    for (const BattleCruiserController* escort : escorts)
        EXPECT_NEAR(Distance(escort->Position(), leader.Position()), 80, 30);
    EXPECT_LT(Dot(escorts[0]->Position() - leader.Position(), escorts[1]->Position() - leader.Position()), 0);
}

TEST_F(ShipAITest, OnlyACaptainInSightCommentsOnAMissile)
{
    Object& captain = space.Spawn(EnemyType::BattleCruiserMissiles, {0, 0, 500}, true).Self();
    space.Spawn(EnemyType::BattleCruiser, {0, 0, 700});
    const auto isCommentedOn = []
    {
        DispatchEvent(GlobalEvents::PlayerBattlecruiserLostShieldsFromMissile);
        return SpeechAudioManager::Instance()->IsAnyoneSpeaking();
    };
    captain.SetActive(false); // as during another battle
    EXPECT_FALSE(isCommentedOn());
    captain.SetActive(true);
    BattleCruiserAIController& ai = *captain.Find<BattleCruiserAIController>();
    ai.SetEnabled(false); // as in the lesson, where nobody is aboard
    EXPECT_FALSE(isCommentedOn());
    ai.SetEnabled(true);
    EXPECT_TRUE(isCommentedOn());
}
} // namespace

} // namespace tarnwick
