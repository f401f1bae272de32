#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/CutSceneManager.h"
#include "story/HideoutBuilding.h"
#include "story/garbage/GarbageBotEscapeScene.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "ui/GameUIRoot.h"
#include "ui/story/EndChapter2Panel.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
struct LastFight : Gameplay
{
    LastFight()
    {
        UseLevels();
        MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P4_HarvestStarted);
        GameFlowManager::Instance()->StartStoryModeGame(true);
        WaitFor("the robot", [] { return CharacterTracker::Instance()->IsAnyPlayerAlive(); });
        Fight();
    }
    static void UseLevels()
    {
        UseLevelList(
            {"Last||Posts|Swordsman1|1||GarbageBotEscape", "Next||Posts|Swordsman1|1|||P5_DestroyedAlphaCentauri"});
    }
    void Fight()
    {
        RideUp();
        Player().Self().SetPosition({0, 0.1f, 0});
        Win();
    }
    HideoutBuilding& Hideout() const
    {
        return *CutSceneManager::Instance()->GetGarbageBotEscapeScene()->HideoutBuilding;
    }
};
} // namespace

TEST(Hideout, IsWhereGarbageRobotsBringThePlayer)
{
    LastFight game;
    game.WaitFor(
        "the grab", [&] { return game.Player().IsGrabbedByGarbageBot(); }, 30);
    game.WaitFor(
        "the arrival", [&] { return game.Hideout().HasPlayerArrived(); }, 60);
    EXPECT_FALSE(game.Player().IsPlayerInputEnabled());
    game.WaitFor(
        "the end of the station",
        []
        { return MetagameProgressManager::Instance()->GetProgress() == MetagameProgress::P5_DestroyedAlphaCentauri; },
        30);
    game.WaitFor(
        "the panel", [] { return GameUIRoot::Instance()->EndChapter2Panel->IsOpen(); }, 30);

    // Players who leave here instead of continuing have still finished the chapter.
    game.LeaveForTitleScreen();
    LastFight::UseLevels();
    GameFlowManager::Instance()->StartStoryModeGame(false);
    game.WaitFor("the next chapter", [] { return LevelManager::Instance()->GetLastSpawnedLevelID() == "Next"; });
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(Hideout, GarbageRobotsAlsoFindThePlayersNextBody)
{
    LastFight game;
    GameDataManager::Instance()->SetNumClones(1);
    game.Player().Self().SetPosition({40, 0.1f, 44}); // so far away that the lift is faster than the robots
    game.KillPlayer();
    game.EnterLift(); // once there is a next body
    game.WaitFor(
        "the grab", [&] { return game.Player().IsGrabbedByGarbageBot(); }, 40);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(Hideout, WaitsForThePlayerWhoeverElseFallsIn)
{
    LastFight game;
    game.RunFor(0.5);
    const Vector3 shaft = game.Hideout().Position() + Vector3(0, -3, 0);
    const Ref<Object> stranger = EnemyFactory::Instance()->SpawnEnemy(EnemyType::Swordsman1, shaft, {});
    GameDataManager::Instance()->SetNumClones(1);
    game.KillPlayer();
    game.RunFor(0.5);
    EXPECT_FALSE(game.Hideout().HasPlayerArrived());
    game.WaitForControl();
    game.Player().Self().SetPosition(shaft);
    game.RunFor(0.5);
    EXPECT_TRUE(game.Hideout().HasPlayerArrived());

    GameFlowManager::Instance()->ResetGameAndSpawnHuman(true);
    game.RunFor(0.5);
    EXPECT_FALSE(CutSceneManager::Instance()->GetGarbageBotEscapeScene());
    game.Fight();
    game.WaitFor(
        "the grab", [&] { return game.Player().IsGrabbedByGarbageBot(); }, 30);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
