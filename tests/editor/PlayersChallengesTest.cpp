#include "core/foundation/SceneTransitionManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/ExportedChallenge.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/Gameplay.h"
#include "tools/levels/Bake.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengePlaytestSuccessScreen.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/MessageMenu.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>
#include <sys/stat.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

ChallengeEditorDataManager& mine() { return *ChallengeEditorDataManager::Instance(); }

/// Returns a level with one enemy in each of its two difficulties.
LevelEditorLevelData levelWithEnemies()
{
    LevelEditorLevelData level =
        BakeLevel("difficulties Bronze Silver\ndialogue Lava\nSwordsman1 at 0 10", "Level", RecipeLibrary());
    for (LevelEditorDifficultyData& difficulty : level.DifficultyConfigurations)
        difficulty.EnemiesInLevel = {{EnemyType::Swordsman1, 1}};
    return level;
}

/// Adds a challenge with the levels "Pit" and "Sets/Yard", in this order.
std::shared_ptr<LevelEditorChallengeData> addChallenge()
{
    for (const char* path : {"Pit", "Sets/Yard"})
        LevelEditorDataManager::Instance()->SaveLevelData(path, levelWithEnemies());
    auto challenge = LevelEditorChallengeData::CreateNew();
    challenge->Title = "Twice";
    challenge->Description = "Two of them";
    challenge->LevelsAndDifficulties = {{"Pit", 1}, {"Sets/Yard", 0, "Snow"}};
    mine().AddChallenge(challenge);
    return challenge;
}

struct PlayersChallengesTest : testing::Test
{
    GameApp Game;

    PlayersChallengesTest()
    {
        setenv("XDG_CACHE_HOME", Game.Settings.Saves.c_str(), 1);
        mine().Initialize();
    }
    ~PlayersChallengesTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};

TEST_F(PlayersChallengesTest, WhatMakesALevelHarderHasToBeBeatenAgain)
{
    const auto challenge = addChallenge();
    challenge->LevelsAndDifficulties.push_back({"Pit"});
    EXPECT_FALSE(challenge->IsBeaten());
    challenge->SetBeaten();
    mine().SaveData();
    mine().BumpVersionInAllChallengesReferencing("Sets");
    EXPECT_TRUE(mine().DoAnyBeatenChallengesReference("Pit"));
    mine().BumpVersionInAllChallengesReferencing("Pit");
    EXPECT_FALSE(mine().DoAnyBeatenChallengesReference("Pit"));
    EXPECT_EQ(mine().TryLoadChallengeEditorData()->Challenges.at(0)->SavedVersionNumber, 1) << "once";
}

TEST_F(PlayersChallengesTest, ALevelThatWasRenamedOrMovedIsStillTheSame)
{
    addChallenge()->SetBeaten();
    LevelEditorFilesManager& files = *LevelEditorFilesManager::Instance();
    LevelFileEntry level{"Sets/Yard"}, folder{"Sets", true};
    files.RenameFile(level, "Garden");
    files.RenameFolder(folder, "Places");
    files.MoveIntoDirectory({{"Pit"}}, folder);
    mine().Initialize();
    const LevelEditorChallengeData& stored = *mine().GetChallenges().at(0);
    EXPECT_EQ(stored.LevelsAndDifficulties.at(0).LevelPath, "Places/Pit");
    EXPECT_EQ(stored.LevelsAndDifficulties.at(1).LevelPath, "Places/Garden");
    EXPECT_TRUE(stored.IsBeaten());
}

TEST_F(PlayersChallengesTest, TheFirstThingThatIsMissingIsNamed)
{
    const auto challenge = addChallenge();
    const std::string folder = Game.Settings.Saves + "/LevelEditorLevels/";
    Files::WriteText(folder + "Torn.json", "{");
    LevelEditorLevelData empty = levelWithEnemies();
    empty.DifficultyConfigurations[1].EnemiesInLevel.clear();
    LevelEditorDataManager::Instance()->SaveLevelData("Empty", empty);
    for (const auto& [level, error] : std::vector<std::pair<LevelAndDifficulty, std::string>>{
             {{"Gone"}, "Level " + folder + "Gone.json does not exist."},
             {{"../Gone"}, "Level ../Gone does not exist."},
             {{"Torn"}, "Level " + folder + "Torn.json could not be loaded."},
             {{"Pit", 3}, "Level is missing difficulty index 2"},
             {{"Pit", -1}, "Choose a difficulty for the level Pit. The previous one was deleted."},
             {{"Empty", 1}, "Every selected level and difficulty must have at least one enemy in it."},
             {{"Empty", 0}, ""}})
    {
        challenge->LevelsAndDifficulties.back() = level;
        EXPECT_EQ(mine().CheckChallengeForError(*challenge), error);
    }
    challenge->LevelsAndDifficulties.clear();
    EXPECT_EQ(mine().CheckChallengeForError(*challenge), "Your challenge needs at least one level!");
    challenge->Description.clear();
    EXPECT_EQ(mine().CheckChallengeForError(*challenge), "Your challenge needs a description!");
    challenge->Title.clear();
    EXPECT_EQ(mine().CheckChallengeForError(*challenge), "Your challenge needs a title!");
    Game.Errors.clear(); // about the corrupt file
}

TEST_F(PlayersChallengesTest, WhatComesFromElsewhereIsCheckedWhole)
{
    const auto challenge = addChallenge();
    challenge->DisabledUpgrades = {{UpgradeType::Hammer, 2}};
    challenge->AdditionalStartUpgrades = {{UpgradeType::Clone, 3}};
    challenge->GameplayModifiers = {GameplayModifierType::SwordIsGreatsword};
    const std::string folder = mine().CreateExportedChallengeFolder(*challenge);
    EXPECT_NE(folder, mine().CreateExportedChallengeFolder(*challenge));
    const ExportedChallengeData exported = ExportedChallengeData::Read(folder);
    EXPECT_EQ(exported.NumLevels, 2);
    EXPECT_EQ(exported.AdditionalStartUpgrades, challenge->AdditionalStartUpgrades);
    EXPECT_NO_THROW(exported.Check(folder));
    EXPECT_EQ(ExportedChallengeLevel::Read(folder + "level0.json").LevelData.DialogueTag, "Lava");
    EXPECT_EQ(ExportedChallengeLevel::Read(folder + "level1.json").LevelData.DialogueTag, "Snow");

    for (const auto& [file, from, to] : std::vector<std::tuple<std::string, std::string, std::string>>{
             {"ExportedChallengeData", R"("NumLevels":2)", R"("NumLevels":0)"},
             {"ExportedChallengeData", R"("NumLevels":2)", R"("NumLevels":3)"},
             {"ExportedChallengeData", R"("NumLevels":2)", R"("NumLevels":2000000000)"},
             {"ExportedChallengeData", R"("NumMindTransfers":0)", R"("NumMindTransfers":-1)"},
             {"ExportedChallengeData", R"("Level":2)", R"("Level":9)"},
             {"ExportedChallengeData", R"("Level":3)", R"("Level":2000000000)"},
             {"ExportedChallengeData", R"("UpgradeType":)", R"("UpgradeType":9)"},
             {"ExportedChallengeData", R"([3])", "[77]"},
             {"ExportedChallengeData", R"({"$type":"ExportedChallengeData)", R"({"$type":"GameFlowManager)"},
             {"level1", R"("DifficultyIndex":0)", R"("DifficultyIndex":2)"},
             {"level1", R"("DifficultyIndex":0)", R"("DifficultyIndex":-1)"},
             {"level1", R"("UniqueIndex":)", R"("UniqueIndex":214748364)"},
             {"level1", R"("LevelData":{"$type":"LevelEditorLevelData)", R"("LevelData":{"$type":"GameFlowManager)"}})
    {
        const std::string path = folder + file + ".json", whole = Files::ReadText(path);
        ASSERT_NE(whole.find(from), whole.npos) << from << " in " << whole;
        std::string changed = whole;
        Files::WriteText(path, changed.replace(whole.find(from), from.size(), to));
        EXPECT_ANY_THROW(ExportedChallengeData::Read(folder).Check(folder)) << to;
        Files::WriteText(path, whole);
    }
    EXPECT_NO_THROW(ExportedChallengeData::Read(folder).Check(folder));

    // Anything in the folder that is not a regular file is never opened, since some have no end.
    const std::string path = folder + "level1.json", whole = Files::ReadText(path);
    const auto expectRefused = [&](const std::string& what)
    {
        EXPECT_ANY_THROW(exported.Check(folder)) << what;
        Files::Delete(path);
    };
    Files::Delete(path);
    Files::WriteText(folder + "../elsewhere.json", whole);
    std::filesystem::create_symlink(folder + "../elsewhere.json", path);
    expectRefused("a link out of it");
    std::filesystem::create_symlink("/dev/zero", path);
    expectRefused("a link to a device");
    ASSERT_EQ(mkfifo(path.c_str(), 0644), 0);
    expectRefused("a pipe");
    Files::CreateFolder(path);
    expectRefused("a folder");
    Files::WriteText(path, whole);
    std::filesystem::resize_file(path, uintmax_t(1) << 40);
    expectRefused("a terabyte");
    Files::WriteText(path, std::string(1 << 20, '['));
    expectRefused("a million lists in one another");
    // Such a level could be played, but never won.
    ExportedChallengeLevel level = ExportedChallengeLevel::Read(folder + "level0.json");
    level.LevelData.DifficultyConfigurations.at(1).EnemiesInLevel.clear();
    level.Write(path);
    expectRefused("a level without enemies");
    Files::WriteText(path, whole);
    EXPECT_NO_THROW(exported.Check(folder));
}

struct ChallengePlaytest : testing::Test
{
    Gameplay Game;

    ChallengePlaytest() { setenv("XDG_CACHE_HOME", Game.Settings.Saves.c_str(), 1); }
    void Try(const std::string& folder, const std::string& id)
    {
        WorkshopChallengeManager::SetAfterSceneLoadPlaytestPath(folder, id);
        Reload();
    }
    void Reload()
    {
        const Ref<GameFlowManager> before = GameFlowManager::Instance();
        SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
        Game.WaitFor("the scene", [&] { return !before && GameFlowManager::Instance(); });
        Game.Frames(5);
    }
    ~ChallengePlaytest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};

TEST_F(ChallengePlaytest, ItIsBeatenInTheEditorOnceItsLastLevelIsWon)
{
    const auto challenge = addChallenge();
    const std::string id = challenge->UniqueChallengeID;
    challenge->DisabledUpgrades = {{UpgradeType::BowUnlock}};
    challenge->RemovedFromStartUpgrades = {{UpgradeType::SwordUnlock}};
    challenge->AdditionalStartUpgrades = {{UpgradeType::Hammer, 2}, {UpgradeType::Clone, 2}};
    challenge->GameplayModifiers = {GameplayModifierType::EnemiesHaveArmor};
    challenge->SavedVersionNumber = 4;
    mine().SaveData();
    for (const bool isAgain : {false, true})
    {
        Try(mine().CreateExportedChallengeFolder(*mine().GetChallenges().at(0)), id);
        Game.WaitForControl();
        EXPECT_EQ(LevelManager::Instance()->GetNumberOfLevelsWon(), 0) << "each begins anew";
        const UpgradeManager& upgrades = *UpgradeManager::Instance();
        EXPECT_EQ(upgrades.GetPlayerUpgradeLevel(UpgradeType::Hammer), 2);
        EXPECT_EQ(upgrades.GetPlayerUpgradeLevel(UpgradeType::SwordUnlock), 0);
        EXPECT_TRUE(UpgradeManager::IsUpgradeDisabled(*upgrades.GetUpgrade(UpgradeType::BowUnlock, 1)));
        EXPECT_EQ(GameDataManager::Instance()->GetNumClones(), 2);
        EXPECT_EQ(LevelManager::Instance()->GetCurrentLevelID(), "workshop-ChallengeEditorPlaytest-level0");
        Game.PlayLevel();
        EXPECT_FALSE(GameUIRoot::Instance()->ChallengePlaytestSuccessScreen->IsOpen());
        if (!isAgain)
        {
            // The player returns to the editor in the middle of the level.
            const Ref<GameFlowManager> before = GameFlowManager::Instance();
            EscMenu& menu = *GameUIRoot::Instance()->EscMenu;
            menu.Show();
            ASSERT_TRUE(menu.BackToLevelEditorButton->IsActive());
            menu.OnBackToLevelEditorButtonClicked();
            Game.WaitFor("the editor",
                         [&] { return !before && GameFlowManager::Instance() && GameModeManager::IsInLevelEditor(); });
            continue;
        }
        Game.RideUp(), Game.Win();
        EXPECT_TRUE(GameUIRoot::Instance()->ChallengePlaytestSuccessScreen->IsOpen());
    }
    Game.LeaveForTitleScreen();
    EXPECT_EQ(mine().GetChallenges().at(0)->BeatenVersionNumber, 4);
    EXPECT_FALSE(ChallengeManager::Instance()->HasCompletedChallenge("ChallengeEditorPlaytest"));
}

TEST_F(ChallengePlaytest, ABrokenOneFailsOnceAndEndsOnTheTitleScreen)
{
    const auto isTold = []
    { return GameUIRoot::Instance() && GameUIRoot::Instance()->MessageMenu->IsActiveAndEnabled(); };
    Try(Game.Settings.Saves + "/Nowhere/", "");
    Game.WaitFor("the message", isTold);
    EXPECT_TRUE(GameFlowManager::Instance()->IsOnTitleScreen());
    EXPECT_TRUE(GameUIRoot::Instance()->MessageMenu->DescriptionField().Text.starts_with("This challenge cannot be"));
    Reload();
    EXPECT_FALSE(isTold());
    EXPECT_TRUE(GameFlowManager::Instance()->IsOnTitleScreen());
}
} // namespace

} // namespace tarnwick
