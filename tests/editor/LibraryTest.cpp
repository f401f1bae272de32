#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/library/LevelEditorLibraryUI.h"
#include "engine/base/Files.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/MenusApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

/// The editor with a new level open. If TARNWICK_PICTURES names a folder, the tests save pictures there.
struct LibraryTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};

    LibraryTest()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
    }
    ~LibraryTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static LevelEditorObjectPlacementManager& Placement() { return *LevelEditorObjectPlacementManager::Instance(); }
    static LevelEditorDataManager& Levels() { return *LevelEditorDataManager::Instance(); }
    static LevelEditorLibraryUI& Library() { return *LevelEditorUI::Instance()->LibraryUI; }
    static std::vector<std::string> Rows()
    {
        std::vector<std::string> rows;
        for (const Object* row : Library().ItemContainer->Children())
            if (row->IsActive())
                rows.push_back(row->FindBelow<Label>()->Text);
        return rows;
    }
    /// Scrolls to the row if necessary, and returns its centre on the screen.
    Vector2 Row(const std::string& name)
    {
        for (Object* row : Library().ItemContainer->Children())
            if (row->IsActive() && row->FindBelow<Label>()->Text == name)
            {
                Library().Self().FindBelow<ScrollView>()->Show(*row->Find<Rectangle>());
                Game.Frames(2);
                return MenusApp::MiddleOf(*row);
            }
        ADD_FAILURE() << "no row '" << name << "'";
        return {};
    }
    void Click(const std::string& name) { Game.Tap(Row(name)), Game.Frames(2); }
    static void ExpectSame(const std::string& before, const std::string& after)
    {
        EXPECT_TRUE(LevelEditorDataManager::LevelJsonObjectsAreEqual(before, after));
    }
};

using Texts = std::vector<std::string>;
} // namespace

TEST_F(LibraryTest, ThingsAreFoundInFoldersAndDraggedIntoTheLevel)
{
    const Texts closed = Rows();
    EXPECT_EQ(closed, (Texts{"Arena", "Blocks", "Cutscenes", "Enemies", "Hazards", "Last Bot Standing", "Lights",
                             "Moving", "Props", "Space", "Special", "Streamer Mode", "Triggers"}));
    Click("Enemies");
    Click("Swords");
    Texts open = Rows();
    const std::string enemies = "data/LevelObjects/EnemySpawns";
    EXPECT_EQ(open.size(), closed.size() + Files::ListFolders(enemies).size() +
                               Files::ListTree(enemies + "/Swords", "*.template").size());
    EXPECT_EQ(std::ranges::find(open, "Clerk") - std::ranges::find(open, "Swords"), 1);

    // Subfolders that were open are open again when their folder is reopened.
    Click("Enemies");
    EXPECT_EQ(Rows(), closed);
    Click("Enemies");
    EXPECT_EQ(Rows(), open);

    const Vector2 recruit = Row("Recruit");
    Game.MoveMouse(recruit), Game.Frames(3);
    EXPECT_TRUE(Library().Tip->Self().IsActive());
    EXPECT_EQ(Library().TipName->Text, "Recruit");
    Game.TakePicture("Tip");
    Game.HoldMouse(), Game.Frames(2);
    for (int step = 1; step <= 10; ++step)
        Game.MoveMouse(recruit + (Vector2(700, 400) - recruit) * (static_cast<float>(step) / 10)), Game.Frames(2);
    Game.ReleaseMouse(), Game.Frames(3);
    Game.TakePicture("Dragged");
    ASSERT_EQ(Placement().GetAllObjectsInLevel().size(), 1u);
    const ObjectPlacedInLevel& placed = *Placement().GetAllObjectsInLevel()[0];
    EXPECT_EQ(placed.LevelObjectEntry->PathUnderResources, "LevelObjects/EnemySpawns/Swords/Swordsman1");
    EXPECT_LT(Distance(placed.Position(), {}), 12) << "below the pointer";

    // When the limit is reached, the player is told why.
    LevelEditorDifficultyManager::Instance()->MaxEnemiesInDifficulty = 1;
    Game.MoveMouse(Row("Recruit")), Game.Frames(2), Game.HoldMouse(), Game.Frames(2);
    EXPECT_TRUE(Library().Tip->Self().IsActive());
    EXPECT_EQ(Library().TipText->Text, "No more of these fit into this level.");
    Game.ReleaseMouse(), Game.Frames();
}

TEST_F(LibraryTest, EscapeCancelsADragIntoTheLevel)
{
    Click("Enemies"), Click("Swords");
    Game.MoveMouse(Row("Recruit")), Game.Frames(2), Game.HoldMouse(), Game.Frames(2);
    Game.MoveMouse({600, 350}), Game.Frames(3);
    Game.MoveMouse({700, 400}), Game.Frames(3);
    ASSERT_EQ(Placement().GetAllObjectsInLevel().size(), 1u);
    Game.Strike(Key::Escape);
    Game.MoveMouse({650, 400}), Game.Frames(3);
    Game.ReleaseMouse(), Game.Frames(3);
    EXPECT_TRUE(Placement().GetAllObjectsInLevel().empty());
    EXPECT_FALSE(Game.Shows("EscMenu"));
}

TEST_F(LibraryTest, WhatIsDroppedOutsideTheViewIsNotPlaced)
{
    Click("Enemies"), Click("Swords");
    const Vector2 recruit = Row("Recruit"), inLibrary = recruit + Vector2(0, 30), inLevel(700, 400), topBar(700, 30);
    for (const auto& [way, end] : {std::pair(inLevel, recruit), std::pair(inLibrary, recruit),
                                   std::pair(inLevel, topBar), std::pair(inLevel, Vector2(-20, 400))})
    {
        Game.MoveMouse(recruit), Game.Frames(2), Game.HoldMouse(), Game.Frames(2);
        Game.MoveMouse(way), Game.Frames(3);
        EXPECT_EQ(Placement().GetAllObjectsInLevel().size(), 1u);
        Game.MoveMouse(end), Game.Frames(3);
        Game.ReleaseMouse(), Game.Frames(3);
        EXPECT_TRUE(Placement().GetAllObjectsInLevel().empty());
    }
}

TEST_F(LibraryTest, EverythingHasANameInEachLanguageAndATipOrIsScenery)
{
    for (const char* language : {"en", "de", "zh-CN"})
    {
        LocalizationManager& texts = *LocalizationManager::Instance();
        texts.SetCurrentLanguage(language);
        for (const auto& entry : LevelObjectsLibraryManager::Instance()->GetVisibleLevelEditorObjects())
        {
            const std::string& path = entry->PathUnderResources;
            if (path.starts_with("LevelObjects/Story"))
                continue;
            EXPECT_TRUE(texts.HasTranslatedString("thing" + path.substr(path.rfind('/') + 1))) << path;
            EXPECT_TRUE(path.starts_with("LevelObjects/Props") || !entry->GetShownTip().empty()) << path;
            for (std::string folder = entry->GetParentFolderPath(); folder != "LevelObjects";
                 folder = folder.substr(0, folder.rfind('/')))
                EXPECT_TRUE(texts.HasTranslatedString("folder" + folder.substr(folder.rfind('/') + 1))) << folder;
        }
    }
}

TEST_F(LibraryTest, EverythingCanBePlacedSavedAndOpenedAgain)
{
    size_t count = 0;
    for (const auto& entry : LevelObjectsLibraryManager::Instance()->GetVisibleLevelEditorObjects())
    {
        ObjectPlacedInLevel* placed = Placement().CreateObjectFromTemplatePath(entry->PathUnderResources);
        ASSERT_TRUE(placed) << entry->PathUnderResources;
        placed->Self().SetPosition({static_cast<float>(count % 20) * 40 - 400, 0, static_cast<float>(count / 20) * 40});
        ++count;
    }
    Game.Frames(60);
    EXPECT_EQ(Game.Errors, Texts());
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    Levels().SaveLevel();
    Game.Frames(5);
    const std::string path = Levels().GetCurrentlyEditedLevelPath();
    const std::string first = Levels().LoadLevelData(path)->ToJson();
    Levels().LoadOrCreateAndLoadLevel(path);
    Game.Frames(60);
    EXPECT_EQ(Placement().GetAllObjectsInLevel().size(), count);
    Levels().SaveCurrentLevelWithoutBumpingVersion();
    Game.Frames(5);
    ExpectSame(first, Levels().LoadLevelData(path)->ToJson());
}

TEST_F(LibraryTest, TheGamesOwnLevelsAreTheSameAfterTheEditorHadThem)
{
    const std::filesystem::path levels = DataFolders().back() / std::string(LevelEditorLevelData::BuiltInFolder);
    int count = 0;
    for (const std::string& file : Files::ListTree(levels.string(), "*.json"))
    {
        const std::string name = std::filesystem::path(file).lexically_relative(levels).replace_extension().string();
        SCOPED_TRACE(name);
        const std::shared_ptr<LevelEditorLevelData> level = LevelEditorLevelData::LoadBuiltIn(name);
        ASSERT_TRUE(level);
        Levels().SaveLevelData("Copy", *level);
        Game.Frames(2);
        Levels().LoadOrCreateAndLoadLevel("Copy");
        Game.Frames(10);
        EXPECT_FALSE(Levels().CurrentLevelNeedsSaving());
        Levels().SaveCurrentLevelWithoutBumpingVersion();
        Game.Frames(2);
        const std::shared_ptr<LevelEditorLevelData> copy = Levels().LoadLevelData("Copy");
        ASSERT_EQ(copy->DifficultyConfigurations.size(), level->DifficultyConfigurations.size());
        for (size_t i = 0; i < copy->DifficultyConfigurations.size(); ++i) // the editor sets tiers by its own prices
            copy->DifficultyConfigurations[i].DifficultyTier = level->DifficultyConfigurations[i].DifficultyTier;
        ExpectSame(level->ToJson(), copy->ToJson());
        ++count;
    }
    EXPECT_GT(count, 60);
}

} // namespace tarnwick
