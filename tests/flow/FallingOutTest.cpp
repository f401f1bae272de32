#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "flow/GameFlowManager.h"
#include "flow/lift/ArenaLift.h"
#include "flow/records/MetagameProgressManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/Gameplay.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct FallingOutTest : testing::Test
{
    Gameplay Game;

    ~FallingOutTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    void begin(MetagameProgress progress)
    {
        MetagameProgressManager::Instance()->SetProgress(progress);
        GameFlowManager::Instance()->StartStoryModeGame(true);
        Game.WaitFor("the robot", [] { return CharacterTracker::Instance()->GetPlayerRobot(); });
        Game.WaitForControl();
        Game.RunFor(1);
    }
    void expectToWalk()
    {
        const Vector3 start = Game.Player().Position();
        Game.Hold(Key::W);
        Game.RunFor(1);
        Game.Release(Key::W);
        EXPECT_GT(Distance(start.Flat(), Game.Player().Position().Flat()), 2);
        EXPECT_GT(Game.Player().Position().Y, start.Y - 3);
    }
};
} // namespace

TEST_F(FallingOutTest, OfTheArenaLeadsBackIntoTheLift)
{
    Game.StartEndless();
    Game.RideUp();
    const Ref<Character> enemy =
        EnemyFactory::Instance()->SpawnEnemyWithRotation(EnemyType::Swordsman1, {90, -3, 60}, {})->Find<Character>();
    for (const Vector3& outside : {Vector3(120, -2, 0), Vector3(900, -60, 900)})
    {
        Game.Player().Self().SetPosition(outside);
        Game.RunFor(2);
        EXPECT_LT(Distance(Game.Player().Position(), ArenaLiftManager::Instance()->GetLiftPosition()), 2);
    }
    expectToWalk();
    Game.WaitFor("the enemy's end", [&] { return !enemy || !enemy->IsAlive(); });
}

TEST_F(FallingOutTest, OfTheTowerLeadsBackToTheLastBooths)
{
    begin(MetagameProgress::P6_EnteredFleetBeacon);
    Character& friendOfPlayer = *CharacterTracker::Instance()->GetPlayerAlly();
    const Vector3 start = Game.Player().Position(), startOfFriend = friendOfPlayer.Position();
    Game.Player().Self().SetPosition({-150, -2, 0});
    friendOfPlayer.Self().SetPosition({-150, -50, 20});
    Game.RunFor(2);
    EXPECT_LT(Distance(Game.Player().Position(), start), 12);
    EXPECT_LT(Distance(friendOfPlayer.Position(), startOfFriend), 30);
    expectToWalk();
}

TEST_F(FallingOutTest, OfTheShipsLeadsIntoAnotherBody)
{
    begin(MetagameProgress::P8_SpawnedInBattleCruiser);
    const Ref<Character> body = &Game.Player();
    body->Self().SetPosition({120, -2, 100});
    Game.WaitFor(
        "the end of the old one", [&] { return !body || !body->IsAlive(); }, 5);
    Game.WaitForControl();
    EXPECT_NE(&Game.Player(), body.Get());
}

} // namespace tarnwick
