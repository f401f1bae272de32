#include "ai/CharacterTracker.h"
#include "engine/render/Camera.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/emperor/EmperorArrivalManager.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/CloneUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
CharacterTracker& robots() { return *CharacterTracker::Instance(); }
bool hasLanded()
{
    return MetagameProgressManager::Instance()->CurrentProgressHasReached(MetagameProgress::P1_EmperorArrived);
}
bool isHidden() { return robots().HasLivingEnemies() && !robots().HasLivingEnabledEnemies(); }

bool seesThroughItsOwnCamera(const FirstPersonMover& robot)
{
    const Camera* eye = Camera::Main();
    return eye && eye->Self().IsBelow(robot.Self());
}

void startStory(Gameplay& game)
{
    UseLevelList({"Here||Posts|Swordsman1|2|P1_EmperorArrived", "|||Hammer1|1", "After||Posts|Swordsman1|1"});
    GameFlowManager::Instance()->StartStoryModeGame(false);
    game.WaitFor("the enemies to be gone", isHidden);
}
} // namespace

TEST(EmperorArrival, HisGuardComesDownInFormationAsHeEnds)
{
    Gameplay game;
    startStory(game);
    game.RideUp();
    game.RunFor(8);
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(false); // the cutscene has only just started
    game.WaitForControl();
    ASSERT_TRUE(isHidden());
    const std::vector<Character*> guard = robots().GetEnemyCharacters();
    ASSERT_EQ(guard.size(), 3u);
    std::vector<Vector3> posts;
    for (const Character* robot : guard)
        posts.push_back(robot->Position());
    EXPECT_FALSE(EmperorArrivalManager::Instance()->EmperorSectionGO->IsActive());

    game.RideUp();
    EXPECT_TRUE(EmperorArrivalManager::Instance()->EmperorSectionGO->IsActive());
    game.WaitFor("him to land", hasLanded);
    game.WaitFor(
        "his guard", [] { return !isHidden(); }, 60);
    EXPECT_GT(guard[0]->Position().Y, 100);
    for (size_t i = 1; i < guard.size(); ++i)
        EXPECT_LT(Distance(guard[i]->Position() - guard[0]->Position(), posts[i] - posts[0]), 0.01f);
    EXPECT_FALSE(robots().HasLivingEnabledAIAwareEnemies());
    game.WaitFor("the fight", [] { return robots().HasLivingEnabledAIAwareEnemies(); });
    for (size_t i = 0; i < guard.size(); ++i)
        EXPECT_LT(Distance(guard[i]->Position(), posts[i]), 0.5f);

    // The next time the emperor is already there, and nobody has to wait for the guard.
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(false);
    game.WaitForControl();
    EXPECT_TRUE(EmperorArrivalManager::Instance()->EmperorSectionGO->IsActive());
    EXPECT_TRUE(robots().HasLivingEnabledEnemies());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(EmperorArrival, BeginsAnewForWhoeverLeftItAndNeedsNobodyToHearHim)
{
    Gameplay game;
    auto goOn = [&]
    {
        GameFlowManager::Instance()->StartStoryModeGame(false);
        game.WaitForControl();
    };
    goOn();
    GameDataManager::Instance()->SetCurrentLevelID("Story7");
    game.LeaveForTitleScreen();
    goOn();
    EXPECT_TRUE(isHidden());
    game.RideUp();
    game.RunFor(8); // the emperor falls, and the camera films it
    ASSERT_FALSE(hasLanded() || seesThroughItsOwnCamera(game.Player()));
    GameFlowManager::Instance()->ResetGameAndSpawnHuman(true); // after a defeat, the chapter starts again
    game.WaitForControl();
    EXPECT_TRUE(seesThroughItsOwnCamera(game.Player()));
    EXPECT_FALSE(hasLanded() || isHidden() || EmperorArrivalManager::Instance()->EmperorSectionGO->IsActive());

    GameDataManager::Instance()->SetCurrentLevelID("Story7");
    game.LeaveForTitleScreen();
    goOn();
    game.RideUp();
    game.WaitFor("him to land", hasLanded);
    game.RunFor(1);
    EXPECT_FALSE(seesThroughItsOwnCamera(game.Player()) || GameUIRoot::Instance()->CloneUI->Self().IsActive());
    SpeechAudioManager::Instance()->StopCurrentSequence();
    game.WaitFor(
        "his guard", [] { return robots().HasLivingEnabledAIAwareEnemies(); }, 10);
    EXPECT_TRUE(seesThroughItsOwnCamera(game.Player()) && GameUIRoot::Instance()->CloneUI->Self().IsActive());

    game.LeaveForTitleScreen();
    goOn();
    EXPECT_TRUE(EmperorArrivalManager::Instance()->EmperorSectionGO->IsActive());
    EXPECT_TRUE(robots().HasLivingEnabledEnemies());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

} // namespace tarnwick
