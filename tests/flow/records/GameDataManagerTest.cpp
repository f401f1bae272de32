/*
 * Checks how GameDataManager keeps the player's runs: what it writes, when it writes and what it
 * reads back. RunsTest builds on RecordsTest and holds the newest manager in Runs. A test
 * typically changes the run, lets frames pass so that the change reaches the files, and then
 * compares their text or restarts and asks a fresh manager. The game mode decides which run the
 * calls act on, and challenges must also be initialised by name.
 */
#include "tests/flow/records/RecordsTest.h"
#include "upgrades/ArmorPiece.h"

namespace tarnwick
{

namespace
{
struct RunsTest : RecordsTest
{
    GameDataManager* Runs = nullptr;
    void SetUp() override
    {
        RecordsTest::SetUp();
        open();
        App.Frames(); // writes the new runs
    }
    // Each call adds another manager and points Runs at it, so references taken from the earlier
    // one should not be used afterwards.
    void open() { (Runs = &Managers->Add<GameDataManager>())->Initialize(); }
    // Stands for leaving the game and coming back: what a test reads after it comes from the files
    // and not from the manager used before.
    void restart(GameMode mode)
    {
        start();
        open();
        Game->SetGameMode(mode);
    }
};

const std::string textList =
    R"({"$type":"System.Collections.Generic.List`1[[System.String, Selvane]], Selvane","$values":[)";
} // namespace

TEST_F(RunsTest, ARunIsWrittenToTheLetter)
{
    Game->SetGameMode(GameMode::Story);
    UseLevelList({"Story1||Arena"});
    Runs->SetCurrentLevelID("Story1");
    // Puts the level and its template, Arena, on the two lists of beaten levels, while the written
    // NumLevelsWon stays 0.
    Runs->MarkCurrentLevelAsWon();
    Runs->SetSectionsVisible({"A", "B"});
    MechBodyPartDamage damage({"Head", MechBodyPartType::Head});
    damage.AddDamagePoint({1, 2, 3});
    Runs->SetPlayerBodyPartDamages({damage});
    Runs->SetEnemyTypeOfTransferTarget(EnemyType::Swordsman2);
    Runs->UpdatePlayerArmorData({});
    Runs->SetHumanFacts({"Ada", "Byron", "Smith", true, 36, 2});
    App.Frames();
    // Compares the whole text, so the order of fields, the type names and spellings such as
    // CurentLevelID are part of the format. Enumerations are written as numbers where they are
    // values, with Head as 6 and Swordsman2 as 4, but by name where they are keys of
    // PlayerUpgrades.
    EXPECT_EQ(
        textOf("StoryModeData"),
        R"({"$type":"GameData, Tarnwick","NumClones":0,"NumTwitchClones":0,"NumLevelsWon":0,"CurentLevelID":"Story1",)"
        R"("CurrentLevelSectionsVisible":)" +
            textList + R"("A","B"]},"PlayerUpgrades":{"$type":)" +
            R"("System.Collections.Generic.Dictionary`2[[UpgradeType, Tarnwick],[System.Int32, Selvane]], Selvane",)"
            R"("SwordUnlock":1,"Armor":1},"PlayerArmorParts":{"$type":)"
            R"("System.Collections.Generic.List`1[[MechBodyPartType, Tarnwick]], Selvane","$values":[]},)"
            R"("AvailableSkillPoints":0,"HumanFacts":{"$type":"HumanFactSet, Tarnwick","FirstName":"Ada",)"
            R"("LastName":"Byron","Occupation":"Smith","GenderIsFemale":true,"Age":36,"FavouriteColorIndex":2},)"
            R"("LevelIDsBeatenThisPlaythrough":)" +
            textList + R"("Story1"]},"LevelTemplatesBeatenThisPlaythrough":)" + textList +
            R"("Arena"]},"LevelIDsExcludedThisGame":)" + textList +
            R"(]},"NumHumansInStorage":0,"PlayerBodyPartDamages":{"$type":)"
            R"("System.Collections.Generic.List`1[[MechBodyPartDamage, Tarnwick]], Selvane","$values":[)"
            R"({"$type":"MechBodyPartDamage, Tarnwick","BodyPartID":{"$type":"MechBodyPartID, Tarnwick","Name":"Head",)"
            R"("Type":6},"IsSevered":false,"IsDamaged":false,"HiddenVoxels":{"$type":)"
            R"("System.Collections.Generic.List`1[[Cubelith.CubelithPoint, Tarnwick]], Selvane","$values":[)"
            R"({"$type":"Cubelith.CubelithPoint, Tarnwick","X":1,"Y":2,"Z":3}]}}]},"CheerBitPool":0,)"
            R"("NumConsciousnessTransfersLeft":0,"TransferredToEnemyType":4,"AllyTransferredToEnemyType":0,)"
            R"("OldAllyTransferredToEnemyType":0,"OldTransferredToEnemyType":0,"TimeAttackTimeLeft":null})");

    restart(GameMode::Story);
    EXPECT_EQ(Runs->GetCurrentLevelID(), "Story1");
    EXPECT_EQ(Runs->GetNumTimesPlayedLevelTemplate("Arena"), 1);
    EXPECT_EQ(Runs->GetPlayerBodyPartDamages().at(0).HiddenVoxels.at(0), CubelithPoint(1, 2, 3));
    EXPECT_EQ(Runs->GetTransferredToEnemyType(), EnemyType::Swordsman2);
}

TEST_F(RunsTest, EachModeHasItsOwnRunAndSomeAreNeverWritten)
{
    struct Case
    {
        GameMode Mode;
        // Empty if no file is expected for the mode.
        const char* File;
    };
    int points = 10;
    for (const Case& c : {Case{GameMode::Story, "StoryModeData"}, Case{GameMode::Endless, "EndlessModeData"},
                          Case{GameMode::Twitch, "TwitchModeData"}, Case{GameMode::None, ""},
                          Case{GameMode::SingleLevelPlaytest, ""}, Case{GameMode::BattleRoyale, ""}})
    {
        Game->SetGameMode(c.Mode);
        Runs->SetAvailableSkillPoints(++points);
        App.Frames();
        if (*c.File)
        {
            EXPECT_NE(textOf(c.File).find("\"AvailableSkillPoints\":" + std::to_string(points)), std::string::npos);
        }
    }
    // Reads the values 11 to 16 back in the order they were set. LevelEditor finds the 14 set
    // under None, and EndlessCoop the 16 set under BattleRoyale, so each of these pairs shares a
    // run.
    points = 10;
    for (GameMode mode : {GameMode::Story, GameMode::Endless, GameMode::Twitch, GameMode::LevelEditor,
                          GameMode::SingleLevelPlaytest, GameMode::EndlessCoop})
    {
        Game->SetGameMode(mode);
        EXPECT_EQ(Runs->GetAvailableSkillPoints(), ++points);
    }
    EXPECT_EQ(Files::List(App.Settings.Saves, "*.json").size(), 6u); // plus the settings and two lists
}

TEST_F(RunsTest, AFrameWritesOnceAndOnlyWhatHasChanged)
{
    Game->SetGameMode(GameMode::Story);
    Files::WriteText(file("StoryModeData"), "untouched");
    // Neither of these two changes causes a write by itself. The number of humans goes along with
    // the next write, as checked below.
    Runs->IncreaseNumHumansInStorage(5);
    Runs->RemovePlayerArmorIfPresent(MechBodyPartType::Head);
    App.Frames();
    EXPECT_EQ(textOf("StoryModeData"), "untouched");
    Runs->IncreaseNumClones(1);
    Runs->IncreaseNumClones(1);
    App.Frames();
    // The backup holds what the file contained before the last write. Had both calls above
    // written, it would hold the run after the first of them instead of this text.
    EXPECT_EQ(Files::ReadText(file("StoryModeData") + ".bak"), "untouched");
    EXPECT_NE(textOf("StoryModeData").find("\"NumHumansInStorage\":5"), std::string::npos);

    Runs->SetNumClones(9); // the scene ends in this same frame
    restart(GameMode::Story);
    EXPECT_EQ(Runs->GetNumClones(), 9);
}

TEST_F(RunsTest, WoundsAreWrittenWhenTheFightPausesAndAtTheLatestWithTheScene)
{
    Game->SetGameMode(GameMode::Story);
    Files::WriteText(file("StoryModeData"), "untouched");
    auto wound = [&]
    {
        // Resizing to 1 creates the body part on the first call and keeps it with its points
        // afterwards. The same point is added each time without being merged, so the number of
        // hidden voxels counts the wounds.
        Runs->GetPlayerBodyPartDamages().resize(1);
        Runs->GetPlayerBodyPartDamages()[0].AddDamagePoint({1, 2, 3});
        Runs->SetDirtyLater();
    };
    auto written = [&]
    {
        start();
        open();
        Game->SetGameMode(GameMode::Story);
        return Runs->GetPlayerBodyPartDamages().at(0).HiddenVoxels.size();
    };
    // Each wound puts the write off again, so nothing is written during these 90 frames. A pause
    // of 1.1 seconds then lets it happen.
    for (int i = 0; i < 90; ++i)
    {
        wound();
        App.Frames();
    }
    EXPECT_EQ(textOf("StoryModeData"), "untouched");
    App.RunFor(1.1);
    EXPECT_NE(textOf("StoryModeData"), "untouched");
    EXPECT_EQ(written(), 90u);
    // No frame follows this wound, so the 91st point is saved only because the scene ends.
    wound();
    EXPECT_EQ(written(), 91u);
}

TEST_F(RunsTest, ARunThatCannotBeSavedNowIsSavedLater)
{
    Game->SetGameMode(GameMode::Story);
    std::filesystem::remove(file("StoryModeData"));
    // A folder with something in it cannot simply be replaced by a file, so saving fails until it
    // is removed.
    std::filesystem::create_directories(file("StoryModeData") + "/in the way");
    Runs->SetNumClones(9);
    App.Frames(30);
    EXPECT_TRUE(App.Errors.empty());
    std::filesystem::remove_all(file("StoryModeData"));
    App.Frames(30);
    EXPECT_FALSE(Files::FileExists(file("StoryModeData"))); // after a failure, it does not try again in every frame
    App.RunFor(5);
    EXPECT_NE(textOf("StoryModeData").find("\"NumClones\":9"), std::string::npos);
}

TEST_F(RunsTest, OldRunsGetWhatEverybodyHasNow)
{
    // The files must be in place before restart(), where the new manager reads them. Upgrades that
    // are missing or null are filled in, while a stored level such as Hammer at 2 is kept.
    Files::WriteText(file("StoryModeData"), R"({"NumClones":1,"PlayerUpgrades":null,"HumanFacts":null})");
    Files::WriteText(file("EndlessModeData"), R"({"PlayerUpgrades":{"Hammer":2}})");
    Files::WriteText(file("SettingsData"), R"({"HasMigratedUpTo":14})");
    restart(GameMode::Story);
    EXPECT_EQ(Runs->GetNumClones(), 1);
    EXPECT_EQ(Runs->GetPlayerUpgradeDictionary(),
              (UpgradeLevels{{UpgradeType::SwordUnlock, 1}, {UpgradeType::Armor, 1}}));
    Game->SetGameMode(GameMode::Endless);
    EXPECT_EQ(Runs->GetPlayerUpgradeDictionary(),
              (UpgradeLevels{{UpgradeType::SwordUnlock, 1}, {UpgradeType::Hammer, 2}, {UpgradeType::Armor, 1}}));

    // This happens only once, and also for players who had no sword at the time.
    Runs->GetPlayerUpgradeDictionary().clear();
    Runs->RepairAnyMissingFields();
    EXPECT_TRUE(Runs->GetPlayerUpgradeDictionary().contains(UpgradeType::SwordUnlock));
    Runs->GetPlayerUpgradeDictionary().clear();
    Runs->RepairAnyMissingFields();
    EXPECT_TRUE(Runs->GetPlayerUpgradeDictionary().empty());
}

TEST_F(RunsTest, UpgradesAndArmour)
{
    UpgradeLevels mine{{UpgradeType::Dash, 1}};
    Runs->SetUpgradeDictironary(mine);
    // The manager keeps a copy, so a later change to the caller's levels does not reach the run.
    mine[UpgradeType::Dash] = 5;
    EXPECT_EQ(Runs->GetPlayerUpgradeDictionary().at(UpgradeType::Dash), 1);
    Runs->AddArmorToPlayerIfHasUpgrade();
    EXPECT_TRUE(Runs->GetPlayerArmorList().empty());
    // Resetting brings the Armor upgrade back and with it a piece on the head. Without that
    // upgrade, the call above added nothing.
    Runs->ResetPlayerUpgrades();
    EXPECT_EQ(Runs->GetPlayerArmorList(), std::vector<MechBodyPartType>{MechBodyPartType::Head});

    auto piece = [&](MechBodyPartType part)
    {
        ArmorPiece& made = Managers->Add<ArmorPiece>();
        made.ShieldingBodyPart = part;
        return &made;
    };
    using enum MechBodyPartType;
    // Two pieces for the left arm give one entry, and the order of first appearance stays.
    Runs->UpdatePlayerArmorData({piece(LeftArm), piece(Torso), piece(LeftArm)});
    EXPECT_EQ(Runs->GetPlayerArmorList(), (std::vector<MechBodyPartType>{LeftArm, Torso}));
    Runs->RemovePlayerArmorIfPresent(LeftArm);
    EXPECT_EQ(Runs->GetPlayerArmorList(), std::vector<MechBodyPartType>{Torso});
}

TEST_F(RunsTest, TheBestRunsStandFirst)
{
    // Plays a run with the given number of wins and returns its score. The level reached is one
    // more than the wins: 2 wins give 3, and 5 give 6.
    auto won = [&](int levels)
    {
        Runs->ClearLevelsWon();
        for (int i = 0; i < levels; ++i)
            Runs->MarkCurrentLevelAsWon();
        return Runs->SaveCurrentEndlessOrTwitchDataAsHighScore();
    };
    Game->SetGameMode(GameMode::Endless);
    EXPECT_EQ(won(2)->LevelReached, 3);
    won(5);
    const auto latest = won(2);
    // A new score goes behind older ones of equal value: after 3, 6 and 3 the list reads 6, 3, 3,
    // with the latest at index 2. The pointers are compared, since the contents could not tell the
    // two apart.
    EXPECT_EQ(Runs->GetHighScores()->at(2), latest) << "told from the run before, which is alike in everything";
    EXPECT_TRUE(
        textOf("EndlessHighScores")
            .starts_with(
                R"({"$type":"System.Collections.Generic.List`1[[HighScoreData, Tarnwick]], Selvane","$values":[)"
                R"({"$type":"HighScoreData, Tarnwick","LevelReached":6,)"));
    restart(GameMode::Endless);
    std::vector<int> reached;
    for (const auto& score : *Runs->GetHighScores())
        reached.push_back(score->LevelReached);
    EXPECT_EQ(reached, (std::vector<int>{6, 3, 3}));
    EXPECT_EQ(Runs->GetHighScores()->at(0)->HumanFacts.GetFullName(), "Ada Byron");

    Game->SetGameMode(GameMode::Twitch);
    EXPECT_TRUE(Runs->GetHighScores()->empty());
    Game->SetGameMode(GameMode::Story);
    EXPECT_EQ(won(1)->LevelReached, 2); // returned, but not stored
    EXPECT_EQ(Runs->GetHighScores(), nullptr);
    EXPECT_EQ(App.Errors, std::vector<std::string>{"Unsupported game mode!"});
    App.Errors.clear();
}

TEST_F(RunsTest, ChallengesHaveRunsAndScoresOfTheirOwn)
{
    Game->SetGameMode(GameMode::Challenge);
    EXPECT_EQ(Runs->GetCurrentLevelID(), "");
    // Before a challenge is initialised, asking for the level gives an empty ID, but there is no
    // run that could be changed.
    EXPECT_THROW(Runs->SetNumClones(1), MissingReference);

    Runs->EnsureChallengeDataHasFiles("First");
    EXPECT_TRUE(Files::FileExists(file("ChallengeDataFirst")));
    EXPECT_FALSE(Files::FileExists(file("ChallengeHighScoresFirst")));
    Runs->EnsureChallengeDataHasFiles("Second");
    EXPECT_TRUE(Files::FileExists(file("ChallengeHighScoresSecond")));

    PlayChallenge({.UseEndlessLevels = true,
                   .GameplayModifiers = {GameplayModifierType::TransferConsciousnessToKiller},
                   .NumMindTransfers = 7});
    Runs->IntializeChallengeData("First");
    EXPECT_EQ(Runs->GetNumConsciousnessTransfersLeft(), 7);
    Runs->SetNumConsciousnessTransfersLeft(2);
    Runs->MarkCurrentLevelAsWon();
    Runs->SaveCurrentEndlessOrTwitchDataAsHighScore();
    // Switching within a frame must neither lose First's changes nor carry them into Second. Back
    // in First, 2 transfers are left and not the 7 a new run gets, since a stored run is
    // continued.
    Runs->IntializeChallengeData("Second"); // in the same frame
    EXPECT_TRUE(Runs->GetHighScores()->empty());
    EXPECT_EQ(Runs->GetNumberOfLevelsWon(), 0);
    Runs->IntializeChallengeData("First");
    EXPECT_EQ(Runs->GetHighScores()->size(), 1u);
    EXPECT_EQ(Runs->GetNumConsciousnessTransfersLeft(), 2);
    // The name becomes part of a file name, as in ChallengeDataFirst, so one that contains a path
    // is refused.
    EXPECT_THROW(Runs->IntializeChallengeData("../First"), std::invalid_argument);
}

TEST_F(RunsTest, AnUnreadableRunIsBegunAnewAndNamed)
{
    // The text breaks off after the colon and cannot be parsed, so the run starts from its
    // defaults and the name of the data is remembered.
    Files::WriteText(file("StoryModeData"), "{\"NumClones\":");
    restart(GameMode::Story);
    EXPECT_EQ(Runs->GetNumClones(), 0);
    EXPECT_EQ(DataRepository::Instance()->GetLoadedDataCorruptWithNoRecovery(),
              std::vector<std::string>{"StoryModeData"});
}

} // namespace tarnwick
