/*
 * Takes a small level from the level editor into a playtest and back, and checks what survives the
 * scene changes. The fixture's constructor builds the level that the tests start from, and
 * WaitForNewScene bridges the time between the old scene's managers and the new ones. The first
 * test goes the full way: copy, play, win, return, then change the won level. The others cover
 * where the player starts and what happens if the level to play cannot be found. After a scene
 * change, managers are fetched again through Instance().
 */
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/screen/ChangeLevelLosePlaytestDialog.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/Gameplay.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/PlaytestSuccessScreen.h"
#include "ui/menus/WinLoseDialog.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The editor with a new level that has one enemy and a second difficulty.
struct PlaytestTest : testing::Test
{
    Gameplay Game;

    PlaytestTest()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
        Object& enemy = Place("LevelObjects/EnemySpawns/Swords/Swordsman1");
        enemy.SetPosition({0, 0, 10});
        enemy.Find<ObjectPlacedInLevel>()->SetCustomInspectorBoolValue("LevelEnemySpawner", "SharedAcrossDifficulties",
                                                                       true);
        // This refers to the list itself, so it stays usable when emplace_back moves the elements.
        // A reference to an element would not.
        auto& difficulties = Levels().GetCurrentLevelData()->DifficultyConfigurations;
        difficulties.emplace_back();
        Game.Frames(2); // counts the level's enemies
        difficulties[1].DifficultyTier = DifficultyTier::Gold;
    }
    // Runs while Game still exists, so an error logged during the test fails it even if the
    // expectations in its body held.
    ~PlaytestTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static LevelEditorDataManager& Levels() { return *LevelEditorDataManager::Instance(); }
    static Object& Place(const char* thing)
    {
        return LevelEditorObjectPlacementManager::Instance()->CreateObjectFromTemplatePath(thing)->Self();
    }
    void WaitForNewScene(const char* what, const std::function<bool()>& condition)
    {
        // Must be taken before the wait starts. The wait ends only after this Ref has become
        // empty, so the manager of the old scene cannot satisfy it.
        const Ref<GameFlowManager> before = GameFlowManager::Instance();
        // The order matters: the condition dereferences other managers, so it is evaluated only
        // once a new GameFlowManager exists.
        Game.WaitFor(what, [&] { return !before && GameFlowManager::Instance() && condition(); });
    }
    void BeginPlaytest()
    {
        WaitForNewScene("the playtest",
                        [] {
                            // The robot is part of the condition because it can appear later than
                            // the playtest becomes active, and tests dereference it right after
                            // this wait.
                            return WorkshopLevelManager::Instance()->IsPlaytestActive() &&
                                   CharacterTracker::Instance()->GetPlayerRobot();
                        });
    }
};
} // namespace

TEST_F(PlaytestTest, AWonPlaytestIsRecordedAndLeadsBack)
{
    LevelEditorObjectPlacementManager::Instance()->SelectAll(
        LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel());
    LevelEditorObjectPlacementManager::Instance()->CopyCurrentSelection();
    // Index 1 is the difficulty that the constructor made Gold, which is how the tier check below
    // tells it from the first one.
    LevelEditorManager::GoToPlaytest(1);
    BeginPlaytest();
    EXPECT_TRUE(GameModeManager::IsLevelPlaytest());
    EXPECT_EQ(EndlessModeManager::Instance()->GetCurrentDifficultyTier(), DifficultyTier::Gold);
    Game.RideUp();
    Game.Win();
    const PlaytestSuccessScreen& success = *GameUIRoot::Instance()->PlaytestSuccessScreen;
    EXPECT_TRUE(success.IsOpen());
    // Dying after the win must not open the lose dialog by itself. It opens only when the player
    // then asks to continue.
    Game.KillPlayer();
    Game.RunFor(0.5);
    EXPECT_FALSE(GameUIRoot::Instance()->WinLoseDialog->IsOpen()) << "the level is already won";
    GameUIRoot::Instance()->PlaytestSuccessScreen->OnContinuePlayingClicked();
    EXPECT_TRUE(GameUIRoot::Instance()->WinLoseDialog->IsOpen()) << "nobody can continue with a dead robot";
    GameUIRoot::Instance()->PlaytestSuccessScreen->OnBackToLevelEditorClicked();
    WaitForNewScene("the editor", [] { return GameModeManager::IsInLevelEditor(); });
    Game.Frames(5);
    // Read again from the reloaded editor. Only the difficulty that was played, index 1, may be
    // marked as beaten.
    const auto& difficulties = Levels().GetCurrentLevelData()->DifficultyConfigurations;
    EXPECT_FALSE(difficulties.at(0).IsBeaten());
    EXPECT_TRUE(difficulties.at(1).IsBeaten());
    EXPECT_EQ(LevelEditorDifficultyManager::Instance()->GetCurrentDifficultyIndex(), 1) << "as it was left";
    EXPECT_FALSE(LevelEditorManager::ShouldLaunchLevelEditorFromTitleScreen());

    // Anyone who changes the level now is warned once, and can undo the change.
    const auto change = [&]
    {
        Place("LevelObjects/Blocks/Block");
        DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
        Game.Frames(2);
    };
    // Fetched after the return, because the user interface of the editor before the playtest went
    // with its scene.
    ChangeLevelLosePlaytestDialog& dialog = *LevelEditorUI::Instance()->ChangeLevelLosePlaytestDialog;
    change();
    ASSERT_TRUE(dialog.IsOpen() && LevelEditorUI::Instance()->IsAnyDialogueOpen());
    dialog.OnUndoChangesClicked();
    // The enemy is what remains. Counting on from here: the second change makes 2 objects,
    // accepting the warning keeps them, the third change makes 3 without a warning, and pasting
    // the copied enemy makes 4.
    EXPECT_EQ(LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel().size(), 1u);
    change();
    ASSERT_TRUE(dialog.IsOpen());
    dialog.OnYesMakeChangesClicked();
    change();
    EXPECT_FALSE(dialog.IsOpen());
    EXPECT_EQ(LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel().size(), 3u);
    LevelEditorObjectPlacementManager::Instance()->PasteCurrentSelection();
    EXPECT_EQ(LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel().size(), 4u)
        << "what was copied before the playtest can still be pasted";
}

TEST_F(PlaytestTest, ItBeginsWhereItsAuthorWants)
{
    Levels().SetArenaIsHidden(true);
    // Gives the robot ground near the start point, since the arena is hidden: the block is one
    // unit lower than the start and one unit away in both X and Z.
    Place("LevelObjects/Blocks/Block").SetPosition({40, -1, 0});
    Object& ignored = Place("LevelObjects/Special/PlaytestStart");
    // Of the two start points this one is switched off, so the distance check below holds only if
    // the playtest picks the active one.
    ignored.Find<ObjectPlacedInLevel>()->SetCustomInspectorBoolValue("LevelEditorPlaytestSpawnpoint", "IsActivated",
                                                                     false);
    Place("LevelObjects/Special/PlaytestStart").SetPosition({41, 0, 1});
    LevelEditorUI::Instance()->OnPlayButtonClicked();
    BeginPlaytest();
    FirstPersonMover& player = *CharacterTracker::Instance()->GetPlayerRobot();
    // The tolerance of 2 leaves room for the robot to settle after it has been placed.
    EXPECT_LT(Distance(player.Position(), Vector3(41, 0, 1)), 2);

    player.Self().SetPosition({-83, 0.1f, 0}); // where robots escape from the arena
    Game.RunFor(0.5);
    EXPECT_TRUE(player.IsPlayerInputEnabled()) << "no cutscene begins there if the arena is hidden";
}

TEST_F(PlaytestTest, AnExportThatIsGoneLeadsToTheTitleScreen)
{
    // The test creates nothing at this path, so the request fails when the next scene loads. It
    // must then be dropped as well, or it would still be pending for a later scene.
    WorkshopLevelManager::SetAfterSceneLoadPlaytestPath(Game.Settings.Saves + "/gone", 0, "Level");
    Game.LeaveForTitleScreen();
    EXPECT_FALSE(WorkshopLevelManager::Instance()->HasAfterSceneLoadPlaytest());
    EXPECT_FALSE(WorkshopLevelManager::Instance()->IsPlaytestActive());
}

} // namespace tarnwick
