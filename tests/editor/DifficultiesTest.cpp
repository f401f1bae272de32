#include "ai/LevelEnemySpawner.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/screen/DifficultyConfigurationPanel.h"
#include "level/sections/LevelSection.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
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

TEST_F(DifficultiesTest, ChallengesFollowADeletedOneWhenTheLevelIsSaved)
{
    for (int i = 0; i < 3; ++i)
        Difficulties().AddNewDifficultyConfiguration();
    Levels().SaveLevel();
    ChallengeEditorDataManager& mine = *ChallengeEditorDataManager::Instance();
    const auto add = [&](std::vector<LevelAndDifficulty> levels)
    {
        auto challenge = LevelEditorChallengeData::CreateNew();
        challenge->LevelsAndDifficulties = std::move(levels);
        challenge->SetBeaten();
        mine.AddChallenge(challenge);
        return challenge;
    };
    const auto kept = add({{"Edited", 0}, {"Edited", 3}, {"Other", 1}}), lost = add({{"Edited", 1}});
    const auto all = [&]
    {
        std::vector<int> indices;
        const auto stored = mine.TryLoadChallengeEditorData();
        for (const auto& challenge : stored->Challenges)
            for (const LevelAndDifficulty& level : challenge->LevelsAndDifficulties)
                indices.push_back(level.DifficultyIndex);
        return indices;
    };
    const auto deleteTwo = [&]
    {
        Difficulties().SetCurrentDifficultyIndex(1);
        Difficulties().DeleteCurrentDifficultyConfiguration();
        Difficulties().DeleteCurrentDifficultyConfiguration();
    };
    deleteTwo();
    Levels().LoadOrCreateAndLoadLevel("Edited");
    Levels().SaveLevel();
    EXPECT_EQ(all(), (std::vector{0, 3, 1, 1})) << "the changes were discarded";
    deleteTwo();
    Levels().SaveLevel();
    Levels().SaveLevel();
    EXPECT_EQ(all(), (std::vector{0, 1, 1, -1}));
    EXPECT_TRUE(kept->IsBeaten() && !lost->IsBeaten());
}

TEST_F(DifficultiesTest, SectionsAnimationsAndEnemiesOfAnotherVersionFollowADeletedOne)
{
    Edit("difficulties Bronze Silver Gold\nSection as some for Silver..\nSection as single for Silver\nMarker\n"
         "LevelEditorAnimation as film");
    Difficulties().SetCurrentDifficultyIndex(1);
    const int enemy = Enemy("Swords/Swordsman1").Find<ObjectPlacedInLevel>()->UniqueIndex;
    The<LevelEditorAnimation>("film").AddOrUpdateStringKeyframe(enemy, AnimatedPropertyType::Speak, "Halt", 0);
    Difficulties().SetCurrentDifficultyIndex(2);
    Enemy("Swords/Swordsman2");
    Levels().SaveLevel();
    const auto level = Levels().LoadLevelData("Edited");
    LevelEditorLevelObject unknown = level->RootLevelObject->Children.back();
    unknown.LevelObjectEntry = std::make_shared<LevelObjectEntry>(*unknown.LevelObjectEntry);
    unknown.LevelObjectEntry->PathUnderResources = "LevelObjects/EnemySpawns/OfTomorrow";
    unknown.UniqueIndex = 70;
    level->RootLevelObject->Children.push_back(unknown);
    Levels().SaveLevelData("Edited", *level);

    Levels().LoadOrCreateAndLoadLevel("Edited");
    LevelEditorAnimationManager::Instance()->Initialize();
    Game.Frames(2);
    EXPECT_EQ(The<LevelEditorAnimation>("film").GetTracks().size(), 1u);
    Difficulties().SetCurrentDifficultyIndex(1);
    Difficulties().DeleteCurrentDifficultyConfiguration();
    EXPECT_EQ(The<LevelSection>("some").Difficulties + " " + The<LevelSection>("single").Difficulties, "1 -1");
    EXPECT_EQ(The<LevelEditorAnimation>("film").GetTracks().size(), 0u);
    Levels().SaveLevel();
    const auto saved = Levels().LoadLevelData("Edited");
    int difficultyOfUnknown = -1;
    for (const auto& value : *saved->RootLevelObject->Children.back().CustomInspectorIntValues)
        if (value->FieldName == "DifficultyGroupIndex")
            difficultyOfUnknown = value->Value;
    EXPECT_EQ(difficultyOfUnknown, 1);
}

} // namespace tarnwick
