#include "editor/WorkshopLevelManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/LevelManager.h"
#include "flow/levels/LevelLists.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/LevelListOfTest.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

TEST(LevelLists, LinesBeginLevelsOrAddToThem)
{
    const LevelList levels =
        LevelLists::Parse("Heading\tof\tanything\r\n"
                          "\t\t\tHammer1\t9\t\t\n"
                          " One \tBronze\tPit\tSwordsman1\t2\tP1_EmperorArrived\tNoTwitch, LevelEditor\r\n"
                          " \t \n"
                          "\t2\t\tHammer1\t3\t\t\n"
                          "Two\t\t\t\tunread\t\t\tP2_FirstHumanEscaped\t4",
                          "List");
    ASSERT_EQ(levels.size(), 2u);
    const LevelDescription &one = *levels[0], &two = *levels[1];
    EXPECT_EQ(one.LevelID, "One");
    EXPECT_EQ(one.DifficultyTier, DifficultyTier::Silver);
    EXPECT_EQ(one.EnemyCounts, (std::vector<EnemyCount>{{EnemyType::Swordsman1, 2}, {EnemyType::Hammer1, 3}}));
    EXPECT_EQ(one.ProgressTrigger, MetagameProgress::P1_EmperorArrived);
    EXPECT_EQ(one.LevelTags, (std::vector{LevelTags::NoTwitch, LevelTags::LevelEditor}));
    EXPECT_EQ(one.LevelEditorDifficultyIndex, -1);
    EXPECT_EQ(two.FirstLevelIfProgressReached, MetagameProgress::P2_FirstHumanEscaped);
    EXPECT_EQ(two.LevelEditorDifficultyIndex, 4);
    EXPECT_EQ(LevelLists::FilterChallengeLevels(levels, "tW"), LevelList{levels[1]});

    for (const char* faulty : {"A\t\t\t\t\t", "A\tbronze\t\t\t\t\t", "A\t\t\tHammer1\t\t\t", "A\t\t\t\t\t\t\t\t1.5"})
        EXPECT_THROW(LevelLists::Parse(std::string("Heading\n") + faulty, "List"), std::runtime_error) << faulty;
}

struct LevelChoiceTest : testing::Test
{
    GameApp App;
    LevelManager& Levels = *LevelManager::Instance();
    GameDataManager& Run = *GameDataManager::Instance();

    std::string next()
    {
        Levels.PickNextLevel();
        return Levels.GetCurrentLevelID();
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};

TEST_F(LevelChoiceTest, EveryTierOfTheGameHasItsLevels)
{
    App.SetMode(GameMode::Endless);
    std::set<DifficultyTier> tiers;
    for (int won = 0; won < 60; ++won, Levels.MarkCurrentLevelAsWon())
    {
        next();
        const LevelDescription& level = *Levels.GetCurrentLevelDescription();
        EXPECT_EQ(level.DifficultyTier, EndlessModeManager::Instance()->GetCurrentDifficultyTier());
        if (!tiers.insert(level.DifficultyTier).second)
            continue;
        const auto document = LevelEditorLevelData::LoadBuiltIn(level.TemplateName);
        ASSERT_TRUE(document) << level.LevelID;
        const LevelEditorDifficultyData& played =
            document->DifficultyConfigurations.at(static_cast<size_t>(level.LevelEditorDifficultyIndex));
        EXPECT_EQ(played.DifficultyTier, level.DifficultyTier) << level.LevelID;
        EXPECT_GT(played.GetTotalCount(), 0) << level.LevelID;
    }
    EXPECT_EQ(tiers.size(), 7u);
}

TEST_F(LevelChoiceTest, AnEndlessRunMeetsWhatItHasWonLeast)
{
    App.SetMode(GameMode::Endless);
    EndlessModeManager& tiers = *EndlessModeManager::Instance();
    tiers.TierDescriptions = {{.Tier = DifficultyTier::Bronze, .NumRounds = 2},
                              {.Tier = DifficultyTier::Silver, .NumRounds = -1}};
    UseLevelList({"A1|Bronze|A", "B1|Bronze|B", "A2|Silver|A", "C2|Silver|C", "X2|Silver|X"});
    Run.MarkLevelAsExcluded("X2");
    std::vector<std::string> played;
    std::string firsts;
    for (int i = 0; i < 5; ++i, Levels.MarkCurrentLevelAsWon())
    {
        played.push_back(next());
        firsts += tiers.IsCurrentLevelFirstInDifficultyTier() ? 'x' : '.';
    }
    std::sort(played.begin(), played.begin() + 2);
    // A new arena is played before one that was already won. Once all were won, it has priority again.
    EXPECT_EQ(played, (std::vector<std::string>{"A1", "B1", "C2", "A2", "C2"}));
    EXPECT_EQ(firsts, "x.x..");
    EXPECT_TRUE(tiers.HasCompleted(DifficultyTier::Bronze) && !tiers.HasCompleted(DifficultyTier::Silver));
    EXPECT_EQ(tiers.GetNumLevelsToBeatToStartDifficultyTier(DifficultyTier::Silver), 2);

    UseLevelList({"A1|Bronze|A"});
    EXPECT_EQ(next(), "C2");
    EXPECT_EQ(std::exchange(App.Errors, {}),
              std::vector<std::string>{"Not enough levels set up for Difficulty Tier: Silver"});
}

TEST_F(LevelChoiceTest, ViewersGetNoLevelThatIsNotForThem)
{
    App.SetMode(GameMode::Twitch);
    UseLevelList({"A|Bronze|A||||NoTwitch", "B|Bronze|B"});
    EXPECT_FALSE(Levels.HasLevelWithID("A"));
    EXPECT_EQ(next(), "B");
}

TEST_F(LevelChoiceTest, TheStoryGoesInOrderFromItsChapter)
{
    App.SetMode(GameMode::Story);
    UseLevelList({"S1", "S2|||||||P2_FirstHumanEscaped", "S3", "S4|||||||P5_DestroyedAlphaCentauri"});
    Levels.ResetCurrentLevelToStart();
    EXPECT_EQ(Levels.GetCurrentLevelID(), "S1");
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P4_HarvestStarted);
    Levels.ResetCurrentLevelToStart();
    EXPECT_EQ(Levels.GetCurrentLevelID(), "S2");
    EXPECT_EQ(next(), "S3");
    EXPECT_EQ(next(), "S4");
    Run.SetSectionsVisible({"Hall"});
    EXPECT_EQ(next(), "S4");
    EXPECT_EQ(Run.GetSectionsVisible().size(), 1u);
}

TEST_F(LevelChoiceTest, ChanceAvoidsTheLastLevelAndAlwaysComesToAnEnd)
{
    SpawnEmptyLevel("A");
    UseLevelList({"A", "A", "B"});
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(Levels.GetRandomLevelID(LevelTags::None, LevelTags::None), "B");
    EXPECT_EQ(Levels.GetRandomLevelID(LevelTags::WaitingRoom, LevelTags::None), "");
    UseLevelList({"A", "A", "B||||||WaitingRoom"});
    EXPECT_EQ(Levels.GetRandomLevelID(LevelTags::None, LevelTags::WaitingRoom), "A");
}

} // namespace tarnwick
