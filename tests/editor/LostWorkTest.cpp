#include "editor/LevelEditorUI.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "editor/screen/SaveBeforeActionDialog.h"
#include "engine/base/Files.h"
#include "engine/ui/Image.h"
#include "flow/GameModeManager.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "tests/editor/BlocksTest.h"
#include "tests/support/FullDisk.h"
#include "ui/ErrorWindow.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"

namespace tarnwick
{

namespace
{
/// The editor with an unsaved block in its level.
struct LostWorkTest : BlocksTest
{
    LostWorkTest()
    {
        Open();
        AddBlock();
    }
    void LeaveByPauseMenu()
    {
        Game.Pause();
        ASSERT_TRUE(Game.Choose("EscMenu/MainMenu"));
        ASSERT_TRUE(Game.Choose("EscMenu/MainMenuConfirm/Yes"));
    }
    void ReachTitleScreen(const Ref<GameFlowManager>& before)
    {
        ASSERT_TRUE(Game.RunUntil([&] { return !before && GameFlowManager::Instance(); }));
        Game.Frames(10);
        ASSERT_FALSE(GameModeManager::IsInLevelEditor());
    }
};
} // namespace

TEST_F(LostWorkTest, ThePauseMenuAsksBeforeItLeaves)
{
    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    LeaveByPauseMenu();
    ASSERT_TRUE(LevelEditorUI::Instance()->SaveBeforeActionDialog->IsOpen());
    EXPECT_FALSE(Game.Root().EscMenu->IsOpen());
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Save first/Cancel"));
    EXPECT_TRUE(before && GameModeManager::IsInLevelEditor() && Levels().CurrentLevelNeedsSaving());
    LeaveByPauseMenu();
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Save first/Save"));
    ReachTitleScreen(before);
    Open();
    EXPECT_EQ(CountBlocks(), 1u);
}

TEST_F(LostWorkTest, AnErrorDoesNotCostTheLevel)
{
    const Ref<GameFlowManager> before = GameFlowManager::Instance();
    TheLog().Error("Something broke.");
    Game.Frames(3);
    ASSERT_TRUE(Game.Root().ErrorWindow->Self().IsActive());
    EXPECT_EQ(std::exchange(Game.Errors, {}).size(), 1u);
    Game.Root().ErrorWindow->OnExitClicked();
    ReachTitleScreen(before);
    Open();
    EXPECT_EQ(CountBlocks(), 1u);
}

TEST_F(LostWorkTest, AFullDiskIsToldAndLosesNothing)
{
    const std::string edited = Levels().GetCurrentlyEditedLevelPath();
    Levels().SaveLevel();
    Levels().SaveLevelData("Other", LevelEditorLevelData());
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
    AddBlock();
    const LevelEditorUI& screen = *LevelEditorUI::Instance();
    {
        FullDisk full;
        ASSERT_TRUE(Game.Choose("LevelEditorUI/Save"));
        EXPECT_EQ(screen.SaveButton->Sprite, screen.SaveStatusChangedSprite) << "what is not on the disk is not saved";
        ASSERT_TRUE(Game.Choose("LevelEditorUI/Exit"));
        ASSERT_TRUE(Game.Choose("LevelEditorUI/Save first/Save"));
        EXPECT_TRUE(GameModeManager::IsInLevelEditor() && Game.Root().CannotSaveNotice->IsActive());
        LevelEditorFilesManager::Attempt([] { Tree().DuplicateAll({{"Other"}}); });
        EXPECT_FALSE(Tree().LevelFileExists("Other 2")) << "half a level is none";
        ASSERT_TRUE(Game.Choose("LevelEditorUI/Play"));
        Game.Frames(5);
        EXPECT_TRUE(GameModeManager::IsInLevelEditor());
    }
    EXPECT_EQ(CountBlocks(), 2u);
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Save"));
    EXPECT_EQ(screen.SaveButton->Sprite, screen.SaveStatusSavedSprite);
    Levels().LoadOrCreateAndLoadLevel(edited);
    EXPECT_EQ(CountBlocks(), 2u);
}

TEST_F(LostWorkTest, ADifficultyIsNotDeletedUnasked)
{
    for (const auto& entry : LevelObjectsLibraryManager::Instance()->GetVisibleLevelEditorObjects())
        if (entry->PathUnderResources.ends_with("/Swordsman1"))
            LevelEditorObjectPlacementManager::Instance()->CreateObjectFromTemplatePath(entry->PathUnderResources);
    Game.Frames(3);
    LevelEditorUI::Instance()->DifficultyConfigurationPanel->OnDeleteButtonClicked();
    Game.Frames(3);
    EXPECT_EQ(CountBlocks(), 2u);
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Delete/Yes"));
    Game.Frames(3);
    EXPECT_EQ(CountBlocks(), 1u);
}

TEST_F(LostWorkTest, ThingsOfAnotherVersionStayInTheFile)
{
    Levels().SaveLevel();
    const std::string path = Levels().GetCurrentlyEditedLevelPath();
    const auto stored = [&] { return Levels().LoadLevelData(path)->RootLevelObject->Children; };
    const auto level = Levels().LoadLevelData(path);
    LevelEditorLevelObject unknown = level->RootLevelObject->Children.front();
    unknown.LevelObjectEntry = std::make_shared<LevelObjectEntry>(*unknown.LevelObjectEntry);
    unknown.LevelObjectEntry->PathUnderResources = "LevelObjects/Moving/OfTomorrow";
    unknown.UniqueIndex = 70;
    level->RootLevelObject->Children.push_back(unknown);
    Levels().SaveLevelData(path, *level);

    Levels().LoadOrCreateAndLoadLevel(path);
    EXPECT_EQ(CountBlocks(), 1u);
    AddBlock();
    for (size_t i = 0; i < LevelEditorLevelData::MostMoving; ++i)
        LevelEditorObjectPlacementManager::Instance()->CreateObjectFromTemplatePath("LevelObjects/Moving/SlidingDoor");
    Levels().SaveLevel();
    ASSERT_EQ(stored().size(), 2 + LevelEditorLevelData::MostMoving) << "with more, the level could not be read again";
    EXPECT_EQ(stored().back().LevelObjectEntry->PathUnderResources, "LevelObjects/Moving/OfTomorrow");
    EXPECT_EQ(stored().at(1).UniqueIndex, 71);
}

} // namespace tarnwick
