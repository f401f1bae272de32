#include "editor/LevelEditorUI.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/files/LevelEditorLevelFilesUI.h"
#include "editor/files/LevelEditorLevelSelectionUI.h"
#include "editor/files/LevelFileRows.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "editor/screen/SaveBeforeActionDialog.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "tests/editor/BlocksTest.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"

namespace tarnwick
{

namespace
{
using Texts = std::vector<std::string>;

/// The editor's screen with the level "Edited" open, which has one block, and a player with mouse and keyboard.
struct FilesScreenTest : BlocksTest
{
    FilesScreenTest()
    {
        Open();
        Levels().LoadOrCreateAndLoadLevel("Edited");
        AddBlock();
        Levels().SaveLevel();
        Tree().DeleteAll({{"New Level"}});
        Game.Frames(3);
    }

    static LevelEditorUI& Screen() { return *LevelEditorUI::Instance(); }
    void Store(std::initializer_list<const char*> levels)
    {
        for (const char* level : levels)
            Levels().SaveLevelData(level, LevelEditorLevelData());
        DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
        Game.Frames(2);
    }
    /// Returns the visible rows from top to bottom. Spaces at the start show how deep a row is in folders.
    Texts Rows()
    {
        Texts rows;
        for (const LevelFileRow* row : Screen().FilesUI->Self().AllBelow<LevelFileRow>())
            rows.push_back(
                std::string(static_cast<size_t>(std::ranges::count(row->Item().PathUnderLevelsFolder, '/')), ' ') +
                row->ItemName->Text + (row->Item().IsFolder ? "/" : ""));
        return rows;
    }
    Texts Files()
    {
        Texts all;
        for (const LevelFileEntry& entry : Tree().GetLevelFilesAndFolders(true))
            all.push_back(entry.PathUnderLevelsFolder + (entry.IsFolder ? "/" : ""));
        std::ranges::sort(all);
        return all;
    }
    static const LevelFileRow& Row(const std::string& path, const GamePanel& panel)
    {
        for (const LevelFileRow* row : panel.Self().AllBelow<LevelFileRow>())
            if (row->Item().PathUnderLevelsFolder == path)
                return *row;
        throw std::invalid_argument("there is no row of " + path);
    }
    /// Scrolls to a row, and returns the position of its name.
    static Vector2 On(const std::string& path, const GamePanel& panel = *Screen().FilesUI)
    {
        const LevelFileRow& row = Row(path, panel);
        row.FindAbove<ScrollView>()->Show(*row.ItemName->Frame());
        return MenusApp::MiddleOf(row.ItemName->Self());
    }
    /// Waits first, so that it does not count as a double click.
    void Click(const std::string& path) { Game.RunFor(0.5), Game.Tap(On(path)); }
    void ClickToo(const std::string& path)
    {
        Game.Hold(Key::LeftControl), Game.Frames();
        Click(path);
        Game.Release(Key::LeftControl), Game.Frames();
    }
    void Rename(const std::string& path, std::string_view typed, Key end = Key::Return)
    {
        Click(path);
        Game.Tap(On(path));
        EXPECT_TRUE(Game.Get<Interface>().IsTyping());
        Game.Get<Input>().Type(typed), Game.Frames(2);
        Game.Strike(end);
        EXPECT_FALSE(Game.Get<Interface>().IsTyping());
    }
    void Drag(const std::string& path, Vector2 to, bool isCancelled = false)
    {
        Game.RunFor(0.5);
        const Vector2 from = On(path);
        Game.MoveMouse(from), Game.Frames();
        Game.HoldMouse(), Game.Frames(2);
        for (float part : {0.3f, 0.7f, 1.0f})
            Game.MoveMouse(from + (to - from) * part), Game.Frames(2);
        Game.TakePicture("Drag");
        if (isCancelled)
            Game.Strike(Key::Escape);
        Game.ReleaseMouse(), Game.Frames(3);
    }
};
} // namespace

TEST_F(FilesScreenTest, FoldersStandByNameAmongLevelsAndStayAsTheyWere)
{
    Store({"beta/Two", "beta/deep/Three", "Gamma", "alpha", "beta Old/One"});
    EXPECT_EQ(Rows(), (Texts{"alpha", "beta/", "beta Old/", "Edited", "Gamma"}));
    Click("beta"), Click("beta/deep");
    const Texts open{"alpha", "beta/", " deep/", "  Three", " Two", "beta Old/", "Edited", "Gamma"};
    EXPECT_EQ(Rows(), open);
    EXPECT_EQ(Row("beta", *Screen().FilesUI).Find<Rectangle>()->Height(), 4 * 32);
    Game.TakePicture("Tree");
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Files/New folder"));
    EXPECT_EQ(Rows().back(), "New Folder/") << "all others are as they were";
    EXPECT_EQ(Rows().size(), open.size() + 1);
    Click("beta");
    EXPECT_EQ(Rows(), (Texts{"alpha", "beta/", "beta Old/", "Edited", "Gamma", "New Folder/"}));

    // The picker shows the same tree, and does not affect this one.
    std::string chosen;
    Screen().LevelSelectorUI->Show([&](const LevelFileEntry& level) { chosen += level.PathUnderLevelsFolder; });
    Game.Frames(2);
    const GamePanel& picker = *Screen().LevelSelectorUI;
    Game.Tap(On("beta", picker));
    Game.TakePicture("Picker");
    Game.Tap(On("beta/deep/Three", picker));
    EXPECT_EQ(chosen, "beta/deep/Three");
    EXPECT_FALSE(picker.IsOpen() || Levels().IsFolderPathToggledOpen("beta"));
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Edited");
}

TEST_F(FilesScreenTest, UnsavedWorkIsAskedForBeforeAnotherLevelOpens)
{
    Store({"Other"});
    AddBlock();
    Click("Other");
    ASSERT_TRUE(Screen().SaveBeforeActionDialog->IsOpen());
    EXPECT_EQ(Screen().SaveBeforeActionDialog->CurrentLevelName->Text, "Edited");
    Game.TakePicture("SaveFirst");
    Game.Strike(Key::Escape);
    EXPECT_FALSE(Screen().IsAnyDialogueOpen() || Game.Root().EscMenu->IsOpen());
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Edited");
    EXPECT_EQ(CountBlocks(), 2u);

    Click("Other");
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Save first/Save"));
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Other");
    Click("Edited");
    EXPECT_EQ(CountBlocks(), 2u);
    AddBlock();
    Click("Other");
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Save first/Discard"));
    Click("Edited");
    EXPECT_EQ(CountBlocks(), 2u);
}

TEST_F(FilesScreenTest, RenamingKeepsUnsavedWorkAndRefusesWhatIsNoName)
{
    Store({"Taken", "Sets/Other"});
    for (const char* name : {"", "   ", "Taken", ".."})
    {
        Game.Get<Input>().Type("");
        Click("Edited"), Game.Tap(On("Edited"));
        Game.Strike(Key::Backspace), Game.Get<Input>().Type(name), Game.Frames(2), Game.Strike(Key::Return);
        EXPECT_EQ(Rows(), (Texts{"Edited", "Sets/", "Taken"})) << name;
    }
    const auto challenge = LevelEditorChallengeData::CreateNew();
    challenge->LevelsAndDifficulties = {{"Edited"}};
    ChallengeEditorDataManager::Instance()->AddChallenge(challenge);
    Rename("Edited", "Never", Key::Escape);
    EXPECT_FALSE(Game.Root().EscMenu->IsOpen()) << "the key has ended the typing";
    AddBlock();
    Rename("Edited", "M/i:ne ");
    EXPECT_EQ(Rows(), (Texts{"Mine", "Sets/", "Taken"})) << "it stays where it is until the tree changes";
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Mine");
    EXPECT_EQ(challenge->LevelsAndDifficulties[0].LevelPath, "Mine") << "it still has its level";
    EXPECT_EQ(CountBlocks(), 2u);

    // If a folder that contains the open level is renamed, the next save still finds it.
    Drag("Mine", On("Sets"));
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Sets/Mine");
    AddBlock();
    Rename("Sets", "Pits");
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Pits/Mine");
    EXPECT_EQ(CountBlocks(), 3u);
    EXPECT_EQ(Levels().LoadLevelData("Pits/Mine")->RootLevelObject->Children.size(), 2u) << "nobody has saved it";
    AddBlock();
    Levels().SaveLevel();
    EXPECT_EQ(Files(), (Texts{"Pits/", "Pits/Mine", "Pits/Other", "Taken"}));
    EXPECT_EQ(Levels().LoadLevelData("Pits/Mine")->RootLevelObject->Children.size(), 4u);
    // The rows inside are updated to the new path, and so is the selection.
    Click("Pits/Other");
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Pits/Other");
    Rename("Pits/Other", "Another");
    Game.Hold(Key::LeftControl), Game.Strike(Key::D), Game.Release(Key::LeftControl);
    EXPECT_EQ(Files(), (Texts{"Pits/", "Pits/Another", "Pits/Another 2", "Pits/Mine", "Taken"}));
}

TEST_F(FilesScreenTest, AFolderAtTheListsEndIsRenamedAlthoughItMovesWhenItCloses)
{
    Store({"1", "2", "3", "4", "5", "6", "Sets/One", "Sets/Two", "Sets/Three"});
    Click("Sets");
    On("Sets/Two"); // scrolls to the end
    Game.RunFor(0.5);
    const Vector2 place = MenusApp::MiddleOf(Row("Sets", *Screen().FilesUI).ItemName->Self());
    Game.Tap(place), Game.Tap(place);
    Game.Get<Input>().Type("Pits"), Game.Frames(2), Game.Strike(Key::Return);
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Edited");
    EXPECT_EQ(Rows().back(), "Pits/");
}

TEST_F(FilesScreenTest, ACopyIsThatOfTheFile)
{
    AddBlock();
    Click("Edited");
    Game.Hold(Key::LeftControl), Game.Strike(Key::D), Game.Release(Key::LeftControl);
    for (const char* level : {"Edited", "Edited 2"})
        EXPECT_EQ(Levels().LoadLevelData(level)->RootLevelObject->Children.size(), 1u) << level;
    EXPECT_EQ(CountBlocks(), 2u);
    EXPECT_TRUE(Levels().CurrentLevelNeedsSaving());
}

TEST_F(FilesScreenTest, ObjectsAreCopiedIntoAnotherLevel)
{
    Store({"Other"});
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    placement.Select(*placement.GetAllObjectsInLevel().front());
    Game.Hold(Key::LeftControl), Game.Strike(Key::C), Game.Release(Key::LeftControl);
    Click("Other");
    ASSERT_EQ(CountBlocks(), 0u);
    Game.Hold(Key::LeftControl), Game.Strike(Key::V), Game.Release(Key::LeftControl);
    EXPECT_EQ(CountBlocks(), 1u);
}

TEST_F(FilesScreenTest, SeveralAreDraggedIntoTheFolderThatShowsIt)
{
    Store({"One", "Two", "Three", "Sets/Old", "Other/x/Deep"});
    AddBlock();
    Click("Sets");
    ClickToo("One"), ClickToo("Two"), ClickToo("Sets");
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Edited") << "a press that selects several opens none";
    Drag("Two", {800, 400});
    EXPECT_EQ(Files().size(), 9u);
    EXPECT_TRUE(Tree().LevelFileExists("Two")) << "away from the list nothing is dropped";
    EXPECT_FALSE(Levels().CurrentLevelNeedsSaving());
    Drag("Two", On("Sets/Old"), true);
    EXPECT_TRUE(Tree().LevelFileExists("Two"));
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Edited") << "the release is no click";

    Drag("Two", On("Sets/Old"));
    EXPECT_EQ(Rows(), (Texts{"Edited", "Other/", "Sets/", " Old", " One", " Two", "Three"}));
    Drag("Sets", On("Other"));
    EXPECT_EQ(Rows(), (Texts{"Edited", "Other/", "Three"})) << "a folder that is dragged neither opens nor closes";
    Click("Other"), Click("Other/x");
    Drag("Other", On("Other/x"));
    EXPECT_TRUE(Tree().LevelFileExists("Other/Sets/One")) << "none goes into itself";
    Drag("Other/Sets/One", On("Three"));
    EXPECT_TRUE(Tree().LevelFileExists("One")) << "beside a level that is in no folder";
}

TEST_F(FilesScreenTest, DeletedIsWhatTheQuestionNamed)
{
    Store({"One", "Two", "Sets/Old"});
    AddBlock();
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    placement.Select(*placement.GetAllObjectsInLevel().front());
    Click("Sets"), ClickToo("One");
    Game.Strike(Key::Delete);
    const DeleteConfirmationDialog& dialog = *Screen().DeleteConfirmationDialog;
    ASSERT_TRUE(dialog.IsOpen());
    EXPECT_EQ(dialog.ActionDescription->Text, "Do you want to delete the 2 selected levels?");
    Game.TakePicture("Delete");
    Tree().DuplicateAll({{"Two"}});
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged); // the event clears the selection
    Game.Strike(Key::Return);
    EXPECT_EQ(Files(), (Texts{"Edited", "Two", "Two 2"}));
    EXPECT_EQ(CountBlocks(), 2u);

    Click("Two");
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Save first/Save"));
    Game.Strike(Key::Backspace);
    EXPECT_EQ(dialog.ActionDescription->Text,
              "Do you want to delete the level Two?\nThis would delete the currently open level!");
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Delete/Cancel"));
    EXPECT_TRUE(Tree().LevelFileExists("Two"));
    Game.Strike(Key::Delete);
    ASSERT_TRUE(Game.Choose("LevelEditorUI/Delete/Yes"));
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Edited");
    EXPECT_EQ(Files(), (Texts{"Edited", "Two 2"}));
}

TEST_F(FilesScreenTest, TheListGrowsByItsEdge)
{
    const Rectangle& list = *Screen().FilesUI->Find<Rectangle>();
    const Rectangle& library = *Game.Element("LevelEditorUI/Library").Find<Rectangle>();
    const float height = list.Height(), both = height + library.Height();
    for (auto [way, expected] : {std::pair(60, height + 60), std::pair(400, 520.0f), std::pair(-600, 140.0f)})
    {
        const Vector2 edge = MenusApp::MiddleOf(Game.Element("LevelEditorUI/Files/Edge"));
        Game.MoveMouse(edge), Game.Frames(), Game.HoldMouse(), Game.Frames();
        Game.MoveMouse({edge.X, edge.Y - static_cast<float>(way)}), Game.Frames(2);
        Game.ReleaseMouse(), Game.Frames(2);
        EXPECT_NEAR(list.Height(), expected, 1);
        EXPECT_NEAR(list.Height() + library.Height(), both, 0.5f);
    }
}

TEST_F(FilesScreenTest, TheTypeFollowsTheLevel)
{
    Store({"Arena"});
    const Dropdown& type = *Screen().Self().FindNamed("Level type")->Find<Dropdown>();
    Game.Tap(MenusApp::MiddleOf(type.Self()));
    Game.RunFor(0.5);
    Game.TakePicture("Type");
    Game.Tap(MenusApp::MiddleOf(
        *type.Self().FindNamed("Dropdown List")->AllBelow<Toggle>().at(1)->Self().FindNamed("Label")));
    EXPECT_TRUE(Levels().IsCurrentLevelLastBotStanding() && Levels().IsCurrentLevelHidingTheArena());
    Levels().SaveLevel();
    Click("Arena");
    EXPECT_EQ(type.Value(), 0);
    EXPECT_FALSE(Levels().CurrentLevelNeedsSaving());
    Click("Edited");
    EXPECT_EQ(type.Value(), 1);
}

} // namespace tarnwick
