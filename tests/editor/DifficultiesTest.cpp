#include "ai/LevelEnemySpawner.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
/// The editor with a new level.
struct DifficultiesTest : PlacedObjectsTest
{
    DifficultiesTest()
    {
        Difficulties().Initialize();
        Edit("Marker");
    }
    static LevelEditorDifficultyManager& Difficulties() { return *LevelEditorDifficultyManager::Instance(); }
    static std::vector<LevelEditorDifficultyData>& Sets()
    {
        return Levels().GetCurrentLevelData()->DifficultyConfigurations;
    }
    /// Places an enemy in the difficulty that is being edited.
    LevelEnemySpawner& Enemy(const std::string& kind)
    {
        ObjectPlacedInLevel* placed = Placement().CreateObjectFromTemplatePath("LevelObjects/EnemySpawns/" + kind);
        Game.Frames(2);
        return *placed->Find<LevelEnemySpawner>();
    }
    static int CostOf(size_t index) { return Difficulties().GetCostOfAllEnemies(Sets().at(index).EnemiesInLevel); }
};
} // namespace

TEST_F(DifficultiesTest, EnemiesAreCountedWhereTheyBelong)
{
    const int sword = Difficulties().GetEnemyCost(EnemyType::Swordsman1),
              bow = Difficulties().GetEnemyCost(EnemyType::Bowman2);
    EXPECT_EQ(Difficulties().GetEnemyCost(EnemyType::Bowman2_Stationary), bow);
    Difficulties().AddNewDifficultyConfiguration();
    LevelEnemySpawner& first = Enemy("Swords/Swordsman1");
    EXPECT_EQ(std::pair(CostOf(0), CostOf(1)), std::pair(0, sword));
    EXPECT_EQ(std::pair(Sets()[0].SavedVersionNumber, Sets()[1].SavedVersionNumber), std::pair(0, 1));

    // An enemy that all difficulties share, with armour, which doubles its cost.
    LevelEnemySpawner& second = Enemy("Bows/Bowman2");
    for (const char* value : {"SharedAcrossDifficulties", "ApplyArmor"})
        second.Find<ObjectPlacedInLevel>()->SetCustomInspectorBoolValue("LevelEnemySpawner", value, true);
    DispatchEvent(GlobalEvents::LevelEditorCheckboxChanged);
    Game.Frames();
    EXPECT_EQ(std::pair(CostOf(0), CostOf(1)), std::pair(2 * bow, sword + 2 * bow));
    EXPECT_EQ(DifficultyConfigurationPanel::GetCostLabelText(Sets()[1].EnemiesInLevel),
              "1 x Recruit = " + std::to_string(sword) + "\n1 x Ranger = " + std::to_string(2 * bow));
    EXPECT_EQ(DifficultyConfigurationPanel::GetDropDownOptionData(*Levels().GetCurrentLevelData())[0].Text,
              "1 - Silver (" + std::to_string(2 * bow) + ")");

    // If a difficulty gets cheaper, it does not have to be beaten again. Enemies of other levels never count.
    const int version = Sets()[1].SavedVersionNumber;
    first.Self().Destroy();
    Game.Frames(2);
    EXPECT_EQ(std::pair(CostOf(1), Sets()[1].SavedVersionNumber), std::pair(2 * bow, version));
    Levels().SaveLevel();
    Levels().LoadOrCreateAndLoadLevel("Empty");
    Game.Frames(3);
    EXPECT_EQ(std::pair(CostOf(0), Sets()[0].SavedVersionNumber), std::pair(0, 0));
    Levels().LoadOrCreateAndLoadLevel("Edited");
    Game.Frames(3);
    EXPECT_EQ(std::pair(CostOf(1), Sets()[1].SavedVersionNumber), std::pair(2 * bow, version));

    Difficulties().MaxEnemiesInDifficulty = 1;
    EXPECT_TRUE(Difficulties().IsAtEnemyLimit());
    Levels().SetArenaIsHidden(true);
    EXPECT_FALSE(Difficulties().IsAtEnemyLimit());
}

TEST_F(DifficultiesTest, CopiesStopAtTheLimitOfEnemies)
{
    Difficulties().MaxEnemiesInDifficulty = 3;
    for (const char* kind : {"Swords/Swordsman1", "Bows/Bowman2"})
        Placement().Select(*Enemy(kind).Find<ObjectPlacedInLevel>(), false);
    Placement().DuplicateCurrentSelection();
    Game.Frames(2);
    EXPECT_EQ(Difficulties().GetCurrentEnemyCount(), 3);
}

TEST_F(DifficultiesTest, ADeletedOneTakesItsEnemiesAlong)
{
    std::vector<Ref<LevelEnemySpawner>> enemies;
    for (int i = 0; i < 3; ++i)
    {
        if (i > 0)
            Difficulties().AddNewDifficultyConfiguration();
        enemies.emplace_back(Enemy("Swords/Swordsman1"));
    }
    LevelEnemySpawner& shared = Enemy("Swords/Swordsman2");
    shared.SharedAcrossDifficulties = true;
    Difficulties().SetCurrentDifficultyIndex(1);
    Difficulties().DeleteCurrentDifficultyConfiguration();
    Game.Frames(2);
    EXPECT_EQ(Difficulties().GetCurrentDifficultyIndex(), 1);
    EXPECT_TRUE(enemies[0] && !enemies[1] && enemies[2]);
    EXPECT_EQ(std::pair(enemies[2]->DifficultyGroupIndex, shared.DifficultyGroupIndex), std::pair(1, 1));

    Difficulties().DeleteCurrentDifficultyConfiguration();
    Game.Frames(2);
    EXPECT_EQ(std::pair(Difficulties().GetCurrentDifficultyIndex(), Sets().size()), std::pair(0, size_t(1)));
    EXPECT_EQ(shared.DifficultyGroupIndex, 0) << "or nobody would see it once it is not shared any more";
    Difficulties().DeleteCurrentDifficultyConfiguration();
    Game.Frames(2);
    EXPECT_EQ(Sets().size(), 1u);
    EXPECT_TRUE(!enemies[0] && Sets()[0].GetTotalCount() == 1);
}

} // namespace tarnwick
