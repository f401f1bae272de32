#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/RigidBody.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/sections/LevelSectionManager.h"
#include "level/triggers/ITriggerActivationReceiver.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CheckpointComputer.h"
#include "story/DramaticPillar.h"
#include "story/StoryCheckpoint.h"
#include "story/WarCubeController.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/SparringFloor.h"
#include "ui/GameUIRoot.h"
#include "ui/story/Chapter4BluescreenMessageUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
Object& placeOfStory(TestApp& game, const std::string& name)
{
    return game.World.Instantiate(*game.Resources.Template("LevelObjects/StoryMode/" + name));
}

struct CallsOfZone : Component, ITriggerActivationReceiver
{
    int Count = 0;
    void ActivateFromTrigger(const std::string&) override { ++Count; }
};
} // namespace

TEST(StoryCheckpointTest, BringsBodyAndTransfersAndFiresOnceThePlayerIsThere)
{
    SparringFloor floor;
    GameDataManager& run = *GameDataManager::Instance();
    const int atStart = MetagameProgressManager::Instance()->StartTransfersInChapter4;
    for (const auto& [isFirst, keeps, body, transfers] :
         {std::tuple(true, false, EnemyType::Swordsman1, atStart), std::tuple(false, false, EnemyType::Spear1, atStart),
          std::tuple(false, true, EnemyType::Hammer1, 1)})
    {
        StoryCheckpoint& point = *placeOfStory(floor, "StoryCheckpoint").Find<StoryCheckpoint>();
        floor.Frames();
        CallsOfZone& calls = floor.World.Create("Calls").Add<CallsOfZone>();
        point.AddTriggerReceiverToActivate(calls);
        point.IsFirstCheckpoint = isFirst;
        point.PreserveEnemyTypeAndTransferCount = keeps;
        run.SetEnemyTypeOfTransferTarget(EnemyType::Hammer1);
        run.SetNumConsciousnessTransfersLeft(1);
        point.OnPlayerAboutToSpawn();
        EXPECT_EQ(run.GetTransferredToEnemyType(), body);
        EXPECT_EQ(run.GetNumConsciousnessTransfersLeft(), transfers);
        point.OnPlayerSpawned();
        EXPECT_EQ(calls.Count, 0);
        floor.Frames(2);
        EXPECT_EQ(calls.Count, 1);
        point.Self().DestroyNow();
    }
}

TEST(StoryCheckpointTest, AMindWithoutABodyGoesIntoTheNearestEnemyIfThereIsOne)
{
    SparringFloor floor;
    StoryCheckpoint& point = *placeOfStory(floor, "StoryCheckpoint").Find<StoryCheckpoint>();
    floor.Frames();
    point.TriggerMindTransferToNearestEnemy();
    floor.RunFor(1);
    EXPECT_TRUE(floor.Player->IsMainPlayer());
    FirstPersonMover& enemy = floor.Spawn(EnemyType::Swordsman1, {0, 0, 20});
    point.TriggerMindTransferToNearestEnemy();
    floor.RunFor(1);
    EXPECT_TRUE(enemy.IsMainPlayer() && enemy.IsPlayerInputEnabled());
}

TEST(CheckpointComputerTest, OnlyOneThatThePlayerComesToIsTakenOver)
{
    MenusApp game;
    CheckpointComputer& computer = *placeOfStory(game, "CheckpointComputer").Find<CheckpointComputer>();
    GameDataManager& run = *GameDataManager::Instance();
    run.SetNumConsciousnessTransfersLeft(0);
    const auto takeOver = [&]
    {
        computer.ActivateFromTrigger("");
        game.RunFor(2.5);
    };
    game.Frames(2);
    EXPECT_TRUE(computer.Find<Animator>()->IsIn("Hacked"));
    takeOver();
    EXPECT_EQ(run.GetNumConsciousnessTransfersLeft(), 0);

    computer.Self().SetActive(false);
    computer.Self().SetActive(true);
    game.Frames(2);
    EXPECT_TRUE(computer.Find<Animator>()->IsIn("Unhacked"));
    takeOver();
    EXPECT_EQ(run.GetNumConsciousnessTransfersLeft(), computer.TransferValueToSet);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(WarCubeTest, WaitsForTheLastSentenceThenDrivesToItsTargetAndIsGone)
{
    MenusApp game;
    Object& object = placeOfStory(game, "WarCube");
    object.SetPosition({0, 500, 0}); // there is nothing here
    WarCubeController& cube = *object.Find<WarCubeController>();
    cube.TargetMovePosition = {30, 0, 40};
    cube.DestroyOnceReachedHeight = 540;
    object.Find<RigidBody>()->SetGravity(false);
    const Ref<Object> it = object;
    game.Frames();
    cube.ActivateFromTrigger("");
    game.RunFor(1);
    EXPECT_NEAR(it->Position().Z, 0, 0.01f);
    DispatchEvent(GlobalEvents::LastSpeechSentenceInSequenceStarted);
    game.RunFor(4.4);
    EXPECT_NEAR(it->Position().X, 0, 0.01f);
    EXPECT_NEAR(it->Position().Z, 4.4f * cube.MoveSpeed, 0.5f);
    game.RunFor(5);
    EXPECT_NEAR(it->Position().X, 30, cube.FlyWhenReachedDistance);
    EXPECT_GT(it->Position().Y, 500);
    game.RunFor(6);
    EXPECT_FALSE(it);
}

TEST(DramaticPillarTest, LiftsTheEnemyOnItAndWakesHim)
{
    SparringFloor floor;
    Object& object = placeOfStory(floor, "DramaticPillar");
    object.SetPosition({0, 0.2f, 20});
    floor.Frames();
    object.Find<DramaticPillar>()->GrabNearestEnemyAndStartMoving(); // there is nobody to grab
    FirstPersonMover& enemy = floor.Spawn(EnemyType::Swordsman1, {0, 0.2f, 20});
    enemy.DisableAI();
    object.Find<DramaticPillar>()->GrabNearestEnemyAndStartMovingQuickly();
    floor.RunFor(0.85);
    EXPECT_GT(enemy.Position().Y, 8);
    EXPECT_FALSE(enemy.IsAIEnabled());
    floor.RunFor(0.3);
    EXPECT_TRUE(enemy.IsAIEnabled());
    floor.RunFor(6);
    EXPECT_NEAR(object.ChildNamed("Platform")->Position().Y, 0.2f, 0.01f);
}

TEST(Chapter4MessageTest, GoesOnOnceWhenThePlayerSaysSo)
{
    MenusApp game;
    GameUIRoot& root = MenusApp::Root();
    int calls = 0;
    root.Chapter4BluescreenMessageUI->Show([&] { ++calls; });
    game.RunFor(1);
    EXPECT_TRUE(root.Chapter4BluescreenMessageUI->IsOpen());
    EXPECT_TRUE(game.Choose("Chapter4BluescreenMessageUI/Continue"));
    game.Frames(2);
    EXPECT_FALSE(root.Chapter4BluescreenMessageUI->IsOpen());
    EXPECT_EQ(calls, 1);
}

} // namespace tarnwick
