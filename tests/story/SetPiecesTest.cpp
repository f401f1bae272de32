/*
 * Plays three real story levels, breaks off a scripted moment in each and checks that the player
 * comes back to the same level with working controls. The SetPiece constructor gets there in
 * steps: it stores the progress, starts a run, swaps the level ID and goes through the title
 * screen so that the game loads that level. A test then brings the scene on and calls
 * ExpectToBeginAgain, which leaves once more, fights the level to its end and looks at the
 * collected errors.
 */
#include "ai/CharacterTracker.h"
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
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
using enum MetagameProgress;

/// The real levels, entered by a player who continues their run.
struct SetPiece : Gameplay
{
    SetPiece(const std::string& level, MetagameProgress progress)
    {
        MetagameProgressManager::Instance()->SetProgress(progress);
        GameFlowManager::Instance()->StartStoryModeGame(true);
        WaitForControl();
        // Another level is already running here, so the new ID takes effect through the leave and
        // restart that follow.
        GameDataManager::Instance()->SetCurrentLevelID(level);
        LeaveAndGoOn();
        EXPECT_EQ(LevelManager::Instance()->GetLastSpawnedLevelID(), level);
        RideUp();
        Player().MakeImmuneToDamage();
    }
    void LeaveAndGoOn()
    {
        LeaveForTitleScreen();
        // TheGhostsSpeechCanBeLeft leaves while time runs below half speed. Without a reset at the
        // title screen, the next run would begin in slow motion.
        EXPECT_EQ(Time.Scale, 1);
        GameFlowManager::Instance()->StartStoryModeGame(false);
        WaitForControl();
    }
    void WinAllActs()
    {
        // The predicate itself does the killing, so enemies that spawn during the wait die at a
        // later check and the round can still be won.
        WaitFor("the victory",
                [&]
                {
                    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
                        if (enemy->IsAlive())
                            enemy->Kill(&Player(), DamageSourceType::Sword, 1);
                    return GameFlowManager::Instance()->HasWonRound();
                });
    }
    /// Leaves the game and returns. The player must be back in this level, and able to fight.
    void ExpectToBeginAgain(const std::string& level)
    {
        LeaveAndGoOn();
        EXPECT_EQ(LevelManager::Instance()->GetLastSpawnedLevelID(), level);
        RideUp();
        WaitFor("control", [&] { return Player().IsPlayerInputEnabled(); });
        WinAllActs();
        EXPECT_EQ(Errors, std::vector<std::string>());
    }
};
} // namespace

TEST(SetPieces, TheGhostsSpeechCanBeLeft)
{
    SetPiece game("Story10", P1_EmperorArrived);
    game.WinAllActs();
    game.RunFor(3);
    ASSERT_LT(game.Time.Scale, 0.5f);
    game.ExpectToBeginAgain("Story10");
}

TEST(SetPieces, TheEmperorsWordsAtTheStationCanBeLeft)
{
    SetPiece game("Story15", P2_FirstHumanEscaped);
    game.RunFor(3);
    ASSERT_FALSE(game.Player().IsPlayerInputEnabled());
    game.ExpectToBeginAgain("Story15");
}

TEST(SetPieces, TheGarbageRobotsCanBeLeftAndFetchThePlayerFromBesideARoof)
{
    SetPiece game("Story20", P4_HarvestStarted);
    const auto beCarriedOff = [&]
    {
        game.WinAllActs();
        game.Player().Self().SetPosition({14, 0.1f, 28});
        game.WaitFor("the grab", [&] { return game.Player().IsGrabbedByGarbageBot(); });
    };
    beCarriedOff();
    game.RunFor(5);
    game.ExpectToBeginAgain("Story20");
    // The level was loaded again after the constructor made the player immune, so the immunity is
    // given again before the long wait.
    game.Player().MakeImmuneToDamage();
    game.WaitFor(
        "the hideout",
        [] { return CutSceneManager::Instance()->GetGarbageBotEscapeScene()->HideoutBuilding->HasPlayerArrived(); },
        90);
    game.RunFor(2);
    game.ExpectToBeginAgain("Story20");
}

} // namespace tarnwick
