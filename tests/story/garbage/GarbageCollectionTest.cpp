/*
 * Wins an Endless round and watches garbage robots pass the gate, clear the debris and disappear,
 * while the player is thrown back when he tries to leave. Blowing up the enemies makes the debris,
 * and the pieces are moved around the corner from the gate before the collection begins. A
 * callback samples the robots' positions in the gateway during the run, and its record is judged
 * after the gate has closed.
 */
#include "ai/CharacterTracker.h"
#include "flow/GameFlowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageShute.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
// The manager's list can hold pieces in different states, so they are counted by state.
int countGarbage(GarbageState state)
{
    return static_cast<int>(std::ranges::count(GarbageManager::Instance()->GetAllGarbageReadyForCollection(), state,
                                               &GarbageTarget::State));
}
} // namespace

TEST(GarbageCollection, ClearsTheArenaAfterAVictoryAndLetsNobodyElseOut)
{
    Gameplay game;
    game.StartEndless();
    game.RideUp();
    game.Player().MakeImmuneToDamage();
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        enemy->ExplodeAllBodyParts();
    game.RunFor(0.5);
    game.Win();
    const GarbageShute& gate = *GarbageManager::Instance()->Shute;
    game.Player().Self().SetPosition({0, 0.1f, 20});
    float side = 1;
    // The sign flips before it is used, so the pieces go to z = -33, 33, -33 and so on, on both
    // sides of the gate.
    for (GarbageTarget* piece : GarbageManager::Instance()->GetAllGarbageReadyForCollection())
        if (piece->State == GarbageState::ReadyToCollect)
            piece->Self().SetPosition({-48, 1, 33 * (side = -side)}); // around the corner from the gate
    EXPECT_FALSE(gate.IsOpen());
    float farthestAside = 0; // where the frame of the gate is
    game.EachFrame = [&]
    {
        // Looks at robots between x = -69 and -62 and keeps their largest distance from z = 0. The
        // record stays 0 if no robot is seen there, which is why the end of the test asks for more
        // than 0 as well as less than 5.
        for (const Character* robot :
             CharacterTracker::Instance()->GetAllLivingCharactersOfType(EnemyType::HappyGarbageRobot))
            if (const Vector3 place = robot->Position(); place.X > -69 && place.X < -62)
                farthestAside = std::max(farthestAside, std::abs(place.Z));
    };
    EXPECT_GT(countGarbage(GarbageState::ReadyToCollect), 3);
    game.WaitFor("the gate to open", [&] { return gate.IsOpen(); });
    for (int i = 0; i < 180; ++i)
        game.Frames(), game.EachFrame();

    FirstPersonMover& player = game.Player();
    player.Self().SetPosition({-60, 0.5f, 0});
    player.InstantlyOrientTowards({-80, 0, 0});
    player.SetUpKeyDown(true);
    // The player walks towards x = -80, so his farthest point is the smallest X. If he gets to
    // -65, he must be beyond -61 two seconds after the throw.
    float farthest = 0;
    game.WaitFor("the field to throw him back",
                 [&]
                 {
                     farthest = std::min(farthest, player.Position().X);
                     return player.IsOnFloorFromKick();
                 });
    player.SetUpKeyDown(false);
    game.RunFor(2);
    EXPECT_GT(player.Position().X, farthest + 4);
    player.Self().SetPosition({0, 0.1f, 20});

    game.WaitFor(
        "the gate to close", [&] { return !gate.IsOpen(); }, 90);
    EXPECT_GT(farthestAside, 0);
    EXPECT_LT(farthestAside, 5);
    EXPECT_EQ(countGarbage(GarbageState::ReadyToCollect), 0);
    EXPECT_TRUE(CharacterTracker::Instance()->GetAllLivingCharactersOfType(EnemyType::HappyGarbageRobot).empty());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
