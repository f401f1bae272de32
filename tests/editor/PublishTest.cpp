/*
 * Checks the publish dialog from the first missing field to the withdrawal of a published level.
 * The fixture saves a level named "Two" and opens it, and Stored() reads it back from storage, so
 * expectations can tell what was saved from what is merely loaded. Uploads go to WorkshopOfTest,
 * which records what it receives and finishes when a test calls WhenPublished. That leaves time to
 * close the dialog or switch levels during an upload.
 */
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/publish/LevelPublishDialog.h"
#include "editor/publish/LevelTagSelector.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/input/Input.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/WorkshopOfTest.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The editor with a level that has two difficulties. Only the first has been beaten.
struct PublishTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};
    static LevelEditorDataManager& Levels() { return *LevelEditorDataManager::Instance(); }
    static LevelPublishDialog& Dialog() { return *LevelEditorUI::Instance()->LevelPublishDialog; }
    // Returns a copy read from the path of the level that is open now, so the result changes
    // meaning once another level is loaded.
    static LevelEditorLevelData Stored() { return *Levels().LoadLevelData(Levels().GetCurrentlyEditedLevelPath()); }

    PublishTest()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
        LevelEditorLevelData level;
        level.DifficultyConfigurations.resize(2);
        level.DifficultyConfigurations[0].SetBeaten();
        // Saving comes before loading, so the editor opens this prepared level instead of creating
        // an empty one under the same name.
        Levels().SaveLevelData("Two", level);
        Levels().LoadOrCreateAndLoadLevel("Two");
        Game.Frames(5);
    }
    ~PublishTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};
} // namespace

TEST_F(PublishTest, SaysWhatIsMissingAndKeepsWhatIsTyped)
{
    Dialog().Show();
    Game.Frames(3);
    // Lists unbeaten difficulties only. The label counts from 1, so the difficulty at index 1
    // appears as "2" although it is the first option.
    ASSERT_EQ(Dialog().UnbeatenDifficultiesDropdown->Options.size(), 1u);
    EXPECT_EQ(Dialog().UnbeatenDifficultiesDropdown->Options[0].Text, "2 - Bronze (0)");
    EXPECT_FALSE(Dialog().PublishButton->IsActive());
    Game.TakePicture("Unbeaten");

    // Called directly, because the button is not active while a difficulty is unbeaten. The
    // handler marks the required fields that are still empty.
    Dialog().OnPublishToWorkshopPressed();
    EXPECT_TRUE(Dialog().RequiredTitle->IsActive() && Dialog().RequiredDescription->IsActive() &&
                Dialog().RequiredDialogue->IsActive());
    Game.Tap(MenusApp::MiddleOf(Dialog().TitleInput->Self()));
    Game.Get<Input>().Type("Two ways up");
    Game.Frames();
    EXPECT_FALSE(Dialog().RequiredTitle->IsActive());
    // Tab moves the focus from the title to the description, so the next text goes there without
    // another tap.
    Game.Strike(Key::Tab);
    Game.Get<Input>().Type("One of them is lava.");
    Game.Frames();
    ASSERT_TRUE(Game.Choose("Level details/Choose"));
    Game.Frames(3);
    Game.TakePicture("Tags");
    ASSERT_TRUE(Game.Choose("Tags/Close"));
    EXPECT_EQ(Stored().DialogueTag, "");
    // Hands the selector a callback, the object together with its method. Choosing a tag must
    // close the selector, clear the mark in the dialog and store the tag at once, without a save
    // by the test.
    LevelEditorUI::Instance()->LevelTagSelector->Show({&Dialog(), &LevelPublishDialog::OnDialogueTagselected});
    LevelEditorUI::Instance()->LevelTagSelector->OnlevelTagSelected("Lava");
    EXPECT_FALSE(LevelEditorUI::Instance()->LevelTagSelector->IsOpen() || Dialog().RequiredDialogue->IsActive());
    EXPECT_EQ(Stored().DialogueTag, "Lava");

    ASSERT_TRUE(Game.Choose("Level details/Ways/Close"));
    // Loading discards what is in memory, so the title and description found below must have been
    // written when the dialog closed. The beaten mark shows that this did not overwrite the rest
    // of the level.
    Levels().LoadOrCreateAndLoadLevel("Two");
    EXPECT_EQ(Levels().GetCurrentLevelData()->Title, "Two ways up");
    EXPECT_EQ(Levels().GetCurrentLevelData()->Description, "One of them is lava.");
    EXPECT_TRUE(Levels().GetCurrentLevelData()->DifficultyConfigurations[0].IsBeaten());
}

TEST_F(PublishTest, PublishesWhatIsBeatenAndKeepsItsNumber)
{
    WorkshopOfTest& workshop = WorkshopOfTest::Open();
    WorkshopLevelManager::Instance()->WorkshopSiteAddress = "https://workshop.example";
    LevelEditorLevelData level = Stored();
    level.DifficultyConfigurations[1].SetBeaten();
    level.Title = "Two ways up", level.Description = "One of them is lava.", level.DialogueTag = "Lava";
    Levels().SaveLevelData("Two", level);
    Levels().LoadOrCreateAndLoadLevel("Two");
    Game.Frames(5);
    Dialog().Show();
    Game.Frames(3);
    EXPECT_FALSE(Dialog().RemoveButton->IsActive() || Dialog().OpenInWorkshopButton->IsActive());

    ASSERT_TRUE(Game.Choose("Level details/Ways/Check"));
    EXPECT_EQ(workshop.Published.Title, "Two ways up");
    // An ID of 0 means that the level has not been published yet, so the workshop has to give it a
    // new number.
    EXPECT_EQ(workshop.Published.WorkshopUploadID, 0u);
    // Both difficulties came from the same resize and have the same tier, so the tag is listed
    // once and not twice.
    EXPECT_EQ(workshop.Published.Tags, (std::vector<std::string>{"Bronze"}));
    // The file name is appended without a separator, so the folder path has to end with one.
    EXPECT_TRUE(std::filesystem::exists(workshop.Published.ContentFolderPath + "LevelData.json"));
    Game.TakePicture("Publishing");
    // The player can close the dialog during the upload, but cannot publish the level twice.
    Dialog().Hide();
    Dialog().Show();
    EXPECT_TRUE(Dialog().PublishingToWorkshopDisplay->IsActive() && !Dialog().PublishButton->IsActive());
    // A refused upload arrives in two steps: the event that gives the reason, then a result of 0.
    // Afterwards the button is active again and the stored ID is still 0, so the next attempt
    // counts as a first publication.
    DispatchEvent(GlobalEvents::WorkshopUploadFailForSubscriberAgreement);
    workshop.WhenPublished(0);
    Game.TakePicture("Terms");
    EXPECT_TRUE(Dialog().SteamSubscriberErrorDialog->IsActive() && Dialog().PublishButton->IsActive());
    EXPECT_EQ(Stored().WorkshopUploadID, 0u);
    ASSERT_TRUE(Game.Choose("Terms/Close"));

    ASSERT_TRUE(Game.Choose("Level details/Ways/Check"));
    Dialog().Hide();
    // Another level is open when the upload ends. The number 4711 must go to "Two", which was
    // uploaded, and not to the level that happens to be open.
    Levels().LoadOrCreateAndLoadLevel("Another");
    workshop.WhenPublished(4711);
    EXPECT_EQ(Levels().GetCurrentLevelData()->WorkshopUploadID, 0u);
    Levels().LoadOrCreateAndLoadLevel("Two");
    EXPECT_EQ(Levels().GetCurrentLevelData()->WorkshopUploadID, 4711u);
    // Writing the number into a level that is not open must leave its other data as it was.
    EXPECT_TRUE(Levels().GetCurrentLevelData()->DifficultyConfigurations[1].IsBeaten());
    Game.Frames(5);
    Dialog().Show();
    Game.Frames(3);
    EXPECT_TRUE(Dialog().OpenInWorkshopButton->IsActive());
    Game.TakePicture("Published");

    ASSERT_TRUE(Game.Choose("Level details/Ways/Remove"));
    Game.Frames(3);
    Game.TakePicture("Withdraw");
    // Removal waits for this confirmation. It passes the stored number to the workshop and then
    // resets it to 0, which makes the level unpublished again.
    LevelEditorUI::Instance()->DeleteConfirmationDialog->OnYesDeleteClicked();
    EXPECT_EQ(workshop.Removed, 4711u);
    EXPECT_EQ(Stored().WorkshopUploadID, 0u);
    EXPECT_FALSE(Dialog().RemoveButton->IsActive());
}

TEST_F(PublishTest, PlaysTheDifficultyThatIsNotBeaten)
{
    Dialog().Show();
    Game.Frames(3);
    ASSERT_TRUE(Game.Choose("Level details/Beat/Play"));
    ASSERT_TRUE(Game.RunUntil(
        []
        {
            const WorkshopLevelManager* levels = WorkshopLevelManager::Instance(); // null while the scene is reloading
            return levels && levels->IsPlaytestActive();
        }));
    // The only option in the dropdown has position 0 there, but stands for the difficulty at index
    // 1. Passing on the position would start the wrong one.
    EXPECT_EQ(WorkshopLevelManager::Instance()->GetPlaytestDifficultyIndex(), 1);
}

} // namespace tarnwick
