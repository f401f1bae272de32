/*
 * Kills the garbage robot that carries the player and checks that the escape goes on with another
 * one. Both robots sent by the test are assigned the same GarbageTarget, the one on the player, so
 * its carrier and state show who has him. After the second robot dies too, the running sequence
 * itself has to provide a carrier.
 */
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "flow/GameFlowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/garbage/AIGarbageRobotEscapeController.h"
#include "story/garbage/GarbageBotEscapeScene.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageRobot.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

TEST(GarbageEscape, GoesOnWithTheNextRobotWhenTheOneThatHasThePlayerDies)
{
    Gameplay game;
    game.StartEndless();
    game.RideUp();
    game.Player().MakeImmuneToDamage();
    CutSceneManager& scenes = *CutSceneManager::Instance();
    Object& form = game.World.CreateTemplate("Escape");
    // The scene template is a bare object with this one component, and it has to be in place
    // before the sequence starts.
    scenes.GarbageBotEscapeSceneTemplate = form.Add<GarbageBotEscapeScene>();
    scenes.StartChapter2EscapeSequence();

    FirstPersonMover& player = game.Player();
    player.Self().SetPosition({0, 0.1f, 10});
    GarbageTarget& marker = *player.Find<GarbageTarget>();
    const auto send = [&](const Vector3& from, bool isFirst)
    {
        Object& robot = *EnemyFactory::Instance()->SpawnEnemy(EnemyType::EscapeGarbageRobot, from, {});
        robot.Find<AIGarbageRobotEscapeController>()->AssignTarget(marker, isFirst, {6, 0, 0});
        return Ref<GarbageRobot>(robot.Find<GarbageRobot>());
    };
    const auto first = send({-20, 12, 10}, true), second = send({-20, 12, 0}, false);
    const auto isHeldBy = [&](const GarbageRobot& robot)
    { return marker.IsCarriedBy(robot) && player.IsGrabbedByGarbageBot(); };
    game.WaitFor("the first grab", [&] { return isHeldBy(*first); });
    game.RunFor(1);
    // A second after the grab, the top of the player's head must be within 0.5 of the robot's
    // attach point, so he really hangs there and is not just flagged as held.
    EXPECT_LT(
        Distance(player.GetCharacterModel()->HeadTopAttachPoint->Position(), first->GarbageAttachPoint->Position()),
        0.5f);

    first->Kill(nullptr, DamageSourceType::Sword, 1);
    // No frame runs after the kill, so the death itself must let the player go and reset the
    // marker, which leaves it free for the second robot.
    EXPECT_FALSE(player.IsGrabbedByGarbageBot() || marker.HasCarrier());
    EXPECT_EQ(marker.State, GarbageState::NotGarbage);
    game.WaitFor("the second grab", [&] { return isHeldBy(*second); });

    second->Kill(nullptr, DamageSourceType::Sword, 2);
    // Neither robot from send() is alive now, so this carrier must come from elsewhere.
    game.WaitFor(
        "one more", [&] { return marker.HasCarrier(); }, 30);
    EXPECT_TRUE(player.IsAlive());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
