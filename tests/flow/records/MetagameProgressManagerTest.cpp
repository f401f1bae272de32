/*
 * These tests drive the story's progress record through real managers and check what it reports,
 * saves, and makes of old records. The fixture builds on RecordsTest and adds the two managers
 * that matter here, reached through Run and Story. A restart is played by start(), which destroys
 * the managers, so open() has to follow before Run or Story is used again. What carries over
 * between two starts is the content of the save folder.
 */
#include "flow/records/MetagameProgressManager.h"
#include "tests/flow/records/RecordsTest.h"

namespace tarnwick
{

namespace
{
using enum MetagameProgress;

struct StoryTest : RecordsTest
{
    GameDataManager* Run = nullptr;
    MetagameProgressManager* Story = nullptr;

    void SetUp() override
    {
        RecordsTest::SetUp();
        open();
    }
    // Adds the managers that RecordsTest leaves out. Run is initialized before Story is added, and
    // the game is put in story mode last. Must be called once after each start(), as the old
    // pointers lead to destroyed objects.
    void open()
    {
        (Run = &Managers->Add<GameDataManager>())->Initialize();
        Story = &Managers->Add<MetagameProgressManager>();
        // The migration test counts on this number: a story at P7 comes back with 4 transfers,
        // whereas the other cases come back with 1.
        Story->StartTransfersInChapter4 = 4;
        Story->Initialize();
        Game->SetGameMode(GameMode::Story);
    }
    // Plays a program start that finds this text as its progress record. The file is written
    // before the managers are created, so that they read it. As start() sets Resets to 0, the
    // count afterwards covers just this start and its migration.
    void startWith(const std::string& record)
    {
        Files::WriteText(file("MetagameData"), record);
        start();
        open();
        Story->MigrateMetagameProgressFromOldVersions();
    }
    void spawn(const char* level, LevelTags tag, int difficulty)
    {
        // The difficulty is set before the level spawns, because the spawning is what measures it.
        SettingsManager::Instance()->SetStoryDifficultyIndex(difficulty);
        SpawnEmptyLevel(level, tag);
    }
    /// True if the chapter counts as played at this difficulty and at all easier ones, but not at harder ones.
    bool chapterWasPlayedAt(DifficultyLevel difficulty)
    {
        // Compares the answer for each difficulty with the expected one. For Hard, the manager
        // must say yes to Normal and Hard and no to Insane; a wrong answer in either direction
        // makes the result false.
        return std::ranges::all_of(EnumEntries<DifficultyLevel>(),
                                   [&](const EnumEntry& one)
                                   {
                                       const auto target = static_cast<DifficultyLevel>(one.Value);
                                       return Story->ShouldGiveAchievementForNewlyReachedProgress(
                                                  target, Story->GetProgress(),
                                                  LevelManager::Instance()->GetLastSpawnedLevelID()) ==
                                              (target <= difficulty);
                                   });
    }
};
} // namespace

TEST_F(StoryTest, ProgressIsKeptToTheLetter)
{
    Story->SetLastLevelAndGameModeDiedOn("Story7", GameMode::Story);
    Run->SetHumanFacts({"Ada", "Byron", "Smith", true, 36, 2});
    // Takes the facts and the upgrades of the run as they are now. The expected text therefore
    // holds the start upgrades of RecordsTest, both at level 1. The second human is never saved,
    // so his part shows blank facts and no upgrades.
    Story->SaveFirstEscapedHumanData();
    Story->SetProgress(P5_DestroyedAlphaCentauri);
    // Going back from 5 to 3 lowers the current progress but not the highest, hence the 3 and the
    // 5 in the text.
    Story->SetProgress(P3_ReachedAlphaCentauri);
    const std::string upgrades =
        R"("Upgrades":{"$type":"System.Collections.Generic.Dictionary`2[[UpgradeType, Tarnwick],[System.Int32, Selvane]], Selvane")";
    // The whole text is compared, so the order of the keys, the type names and the default values
    // are fixed along with the data.
    EXPECT_EQ(
        textOf("MetagameData"),
        R"({"$type":"MetagameProgressManager+MetagameData, Tarnwick","CurrentProgress":3,"HighestProgressReached":5,)"
        R"("NumHumansEscaped":0,"HasBeatenFirstLevelOnce":false,"LastLevelDiedOn":"Story7","LastGameModeDiedOn":1,)"
        R"("FirstEscapedHumansData":{"$type":"EscapedHumanData, Tarnwick","HumanFacts":{"$type":"HumanFactSet, Tarnwick",)"
        R"("FirstName":"Ada","LastName":"Byron","Occupation":"Smith","GenderIsFemale":true,"Age":36,"FavouriteColorIndex":2},)" +
            upgrades +
            R"(,"SwordUnlock":1,"Armor":1}},"SecondEscapedHumansData":{"$type":"EscapedHumanData, Tarnwick",)" +
            R"("HumanFacts":{"$type":"HumanFactSet, Tarnwick","FirstName":"","LastName":"","Occupation":"",)"
            R"("GenderIsFemale":false,"Age":0,"FavouriteColorIndex":0},)" +
            upgrades + R"(}},"MinDifficultyLevelForChapter":0,"DifficultyLastMeasuredForLevelID":null})");
    start();
    open();
    EXPECT_TRUE(Story->CurrentProgressEquals(P3_ReachedAlphaCentauri));
    EXPECT_TRUE(Story->HasBeatChapter2());
    EXPECT_FALSE(Story->HasBeatChapter3());
}

TEST_F(StoryTest, AChapterCanBePlayedAgain)
{
    int changes = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CurrentMetagameProgressChanged,
                                                     Callback<>([&] { ++changes; }));
    Story->SetProgress(P8_SpawnedInBattleCruiser);
    Story->ResetToChapter3();
    EXPECT_EQ(Story->GetProgress(), P5_DestroyedAlphaCentauri);
    EXPECT_TRUE(Story->HighestProgressReached(P8_SpawnedInBattleCruiser));
    // Setting and resetting the progress send one event between them; the count does not show
    // which of the two calls sent it.
    EXPECT_EQ(changes, 1);
    Story->ResetProgress();
    EXPECT_EQ(Story->GetProgress(), P0_None);
    EXPECT_EQ(changes, 2);
}

TEST_F(StoryTest, TheThirdChapterHasMusicOfItsOwn)
{
    for (MetagameProgress progress :
         {P4_HarvestStarted, P5_DestroyedAlphaCentauri, P6_EnteredFleetBeacon, P7_CompletedTowerAssault})
    {
        Story->SetProgress(progress);
        EXPECT_EQ(GameModeManager::UseChapter3CombatMusic(),
                  progress == P5_DestroyedAlphaCentauri || progress == P6_EnteredFleetBeacon);
    }
    // The loop ended at P7, where the answer is no anyway. P6 would give yes in story mode, so the
    // no below can only come from the change of mode.
    Story->SetProgress(P6_EnteredFleetBeacon);
    Game->SetGameMode(GameMode::Endless);
    EXPECT_FALSE(GameModeManager::UseChapter3CombatMusic());
}

TEST_F(StoryTest, TheDifficultyOfAChapterIsItsLowest)
{
    using enum DifficultyLevel;
    // The tag starts a new measurement, and later levels can only lower it: 2 gives Insane, 1 in
    // Story2 lowers it to Hard, and 2 in Story3 leaves it there. Story4 carries the tag again and
    // starts afresh at Insane.
    spawn("Story1", LevelTags::ResetDifficultyTracking, 2);
    EXPECT_TRUE(chapterWasPlayedAt(Insane));
    spawn("Story2", LevelTags::None, 1);
    EXPECT_TRUE(chapterWasPlayedAt(Hard));
    spawn("Story3", LevelTags::None, 2);
    EXPECT_TRUE(chapterWasPlayedAt(Hard));
    spawn("Story4", LevelTags::ResetDifficultyTracking, 2);
    EXPECT_TRUE(chapterWasPlayedAt(Insane));
    // Spawning the same level again does not start a new measurement, in spite of the tag. The 0
    // lowers the result to Normal and the 2 after it cannot raise it.
    spawn("Story4", LevelTags::ResetDifficultyTracking, 0);
    spawn("Story4", LevelTags::ResetDifficultyTracking, 2); // again, after a defeat
    EXPECT_TRUE(chapterWasPlayedAt(Normal));
    // Going back to a chapter forgets its measurement, so Story2 counts as Insane even without the
    // tag.
    Story->ResetToChapter2();
    spawn("Story2", LevelTags::None, 2);
    EXPECT_TRUE(chapterWasPlayedAt(Insane));
    Game->SetGameMode(GameMode::Endless);
    spawn("Endless1", LevelTags::None, 0);
    EXPECT_FALSE(chapterWasPlayedAt(Normal));
}

TEST_F(StoryTest, OnlyTheFirstVictoryIsRemembered)
{
    EXPECT_FALSE(Story->HasBeatenFirstLevelOnce());
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::LevelDefeated);
    EXPECT_TRUE(Story->HasBeatenFirstLevelOnce());
    // Serves as a marker: if the second victory saved the record again, this text would be gone.
    Files::WriteText(file("MetagameData"), "untouched");
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::LevelDefeated);
    EXPECT_EQ(textOf("MetagameData"), "untouched");
}

TEST_F(StoryTest, OldStoriesGoOnWhereTheyWere)
{
    // One human has escaped but the progress still says 1, so the migration moves it to P2 and
    // resets the run once. The missing data of that human is filled in from the only one the
    // fixture offers.
    startWith(R"({"CurrentProgress":1,"NumHumansEscaped":1,"FirstEscapedHumansData":null})");
    EXPECT_EQ(Story->GetProgress(), P2_FirstHumanEscaped);
    EXPECT_EQ(Resets, 1);
    EXPECT_EQ(Story->GetFirstEscapedHumanData().HumanFacts.FirstName, "Ada");
    EXPECT_FALSE(Story->GetSecondEscapedHumanData().IsThere());

    struct Case
    {
        MetagameProgress Progress;
        int Resets;
        EnemyType Body;
        int Transfers;
    };
    for (const Case& c :
         {Case{P4_HarvestStarted, 0, EnemyType::None, 1}, Case{P5_DestroyedAlphaCentauri, 1, EnemyType::None, 1},
          Case{P6_EnteredFleetBeacon, 0, EnemyType::None, 1},
          Case{P7_CompletedTowerAssault, 1, EnemyType::Swordsman1, 4},
          Case{P8_SpawnedInBattleCruiser, 0, EnemyType::Spear1, 1},
          Case{P10_ConqueredBattlecruiser, 1, EnemyType::Spear1, 1}})
    {
        SCOPED_TRACE(static_cast<int>(c.Progress));
        // These two values are saved with the run before the restart and show what the migration
        // does to them. At P8 both come back as Spear1 and 1; at P7 they are replaced by
        // Swordsman1 and 4.
        Run->SetEnemyTypeOfTransferTarget(EnemyType::Spear1);
        Run->SetNumConsciousnessTransfersLeft(1);
        // The record holds nothing but the current progress. The highest progress and, from P5 on,
        // the second human have to be supplied by the migration.
        startWith("{\"CurrentProgress\":" + std::to_string(static_cast<int>(c.Progress)) + "}");
        EXPECT_EQ(Resets, c.Resets);
        EXPECT_EQ(Run->GetTransferredToEnemyType(), c.Body);
        EXPECT_EQ(Run->GetNumConsciousnessTransfersLeft(), c.Transfers);
        EXPECT_TRUE(Story->HighestProgressReached(c.Progress));
        EXPECT_EQ(Story->GetSecondEscapedHumanData().IsThere(), c.Progress >= P5_DestroyedAlphaCentauri);
    }
}

TEST_F(StoryTest, WhoeverEscapedComesBackAsHeWas)
{
    Run->SetUpgradeDictironary({{UpgradeType::Dash, 2}});
    Story->SaveSecondEscapedHumanData();
    // Empties the run, so that the values checked below can only come from the saved human.
    Run->SetHumanFacts({});
    Run->SetUpgradeDictironary({});
    Story->CopySecondEscapedHumanDataToCurrentData();
    // The test never sets this age; it comes from the age range of RecordsTest, which allows
    // nothing but 36.
    EXPECT_EQ(Run->GetHumanFacts().Age, 36);
    EXPECT_EQ(Run->GetPlayerUpgradeDictionary(), (UpgradeLevels{{UpgradeType::Dash, 2}}));

    // The level's entry names P1_EmperorArrived. Its special intro is offered while the progress
    // is still below that, and no longer once it is reached.
    UseLevelList({"Arrival|||||P1_EmperorArrived"});
    Run->SetCurrentLevelID("Arrival");
    EXPECT_EQ(Story->GetLevelIntroOverrideForCurrentLevel(), "EmperorArrivesLevelIntro");
    Story->SetProgress(P1_EmperorArrived);
    EXPECT_EQ(Story->GetLevelIntroOverrideForCurrentLevel(), "");
}

} // namespace tarnwick
