#include "core/persistence/DataRepository.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/persistence/SaveFolder.h"
#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "flow/records/HighScoreData.h"
#include "tests/support/FullDisk.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Scores = std::vector<HighScoreData>;

struct StoreTest : testing::Test
{
    TestApp App;
    ErrorManager& Errors = App.World.Create("Errors").Add<ErrorManager>();
    DataRepository& Store = App.World.Create("Store").Add<DataRepository>();
    std::string File = App.Settings.Saves + "/Scores.json";
    Scores Loaded;
    bool load() { return Loaded.clear(), Store.TryLoad("Scores", Loaded); }
    void save(int level) { Store.Save(Scores{{level, {}}}, "Scores"); }
};
} // namespace

TEST_F(StoreTest, WritesTheSaveFormatToTheLetter)
{
    Store.Save(Scores{{3, {"A", "B", "C", true, 30, 2}}}, "Scores.json");
    EXPECT_EQ(
        Files::ReadText(File),
        R"({"$type":"System.Collections.Generic.List`1[[HighScoreData, Tarnwick]], Selvane","$values":[{"$type":"HighScoreData, Tarnwick",)"
        R"("LevelReached":3,"HumanFacts":{"$type":"HumanFactSet, Tarnwick","FirstName":"A","LastName":"B","Occupation":"C",)"
        R"("GenderIsFemale":true,"Age":30,"FavouriteColorIndex":2}}]})");
    EXPECT_TRUE(load());
    EXPECT_EQ(Loaded.at(0).HumanFacts.Age, 30);
    EXPECT_FALSE(Files::FileExists(File + ".bak"));
}

TEST_F(StoreTest, FallsBackToTheTextBeforeTheLastSave)
{
    EXPECT_FALSE(load());
    save(1);
    save(2);
    // A file can be corrupt, truncated, or emptied by a crash. The result is the same.
    for (const char* damage : {"{\"$type\":", "", "[{\"LevelReached\":\"x\"}]"})
    {
        Files::WriteText(File, damage);
        EXPECT_TRUE(load()) << damage;
        EXPECT_EQ(Loaded.at(0).LevelReached, 1);
    }
    EXPECT_TRUE(Store.GetLoadedDataCorruptWithNoRecovery().empty());
    EXPECT_FALSE(Errors.HasCrashed());

    Files::WriteText(File + ".bak", "damaged");
    Files::WriteText(File, "null");
    EXPECT_FALSE(load());
    Files::WriteText(File, "damaged too");
    EXPECT_FALSE(load());
    EXPECT_FALSE(load());
    EXPECT_EQ(Store.GetLoadedDataCorruptWithNoRecovery(), (std::vector<std::string>{"Scores", "Scores"}));
    Files::Delete(File);
    EXPECT_FALSE(load()); // a backup without the file itself does not count
    EXPECT_EQ(Store.GetLoadedDataCorruptWithNoRecovery().size(), 2u);
}

TEST_F(StoreTest, AnEmptyFileIsNoRecordAndNoDamage)
{
    Files::WriteText(File, "");
    EXPECT_FALSE(load());
    Files::WriteText(File, "damaged");
    Files::WriteText(File + ".bak", "\n");
    EXPECT_FALSE(load());
    EXPECT_TRUE(Store.GetLoadedDataCorruptWithNoRecovery().empty());
}

TEST_F(StoreTest, NothingReplacesAGoodCopyBeforeTheNewTextIsWhole)
{
    save(1);
    const std::string first = Files::ReadText(File);
    save(2);
    const std::string second = Files::ReadText(File);
    {
        FullDisk full;
        EXPECT_THROW(Files::WriteTextWithBackup(File, "third", File + ".bak"), std::runtime_error);
    }
    EXPECT_EQ(Files::ReadText(File), second);
    EXPECT_EQ(Files::ReadText(File + ".bak"), first);

    Files::WriteText(File, "damaged");
    ASSERT_TRUE(load());
    {
        FullDisk full;
        save(2);
    }
    EXPECT_EQ(Files::ReadText(File + ".bak"), first);
    App.Frames(2);
    EXPECT_EQ(Files::ReadText(File), second);
    EXPECT_EQ(Files::ReadText(File + ".bak"), first); // a corrupt file never becomes the backup
    save(3);
    EXPECT_EQ(Files::ReadText(File + ".bak"), second);
}

TEST_F(StoreTest, WhatWaitsForRoomIsWrittenAtTheEndUnlessItWasReset)
{
    {
        FullDisk full;
        save(1);
        Store.ResetAllSaveData();
        Store.Save(7, "Other");
    }
    EXPECT_FALSE(load());
    EXPECT_TRUE(Store.FileExists("Other"));
    Store.DestroyNow();
    EXPECT_EQ(Files::List(App.Settings.Saves), std::vector{App.Settings.Saves + "/Other.json"});
}

TEST_F(StoreTest, SavesLargeRecordsWhileTheGameGoesOn)
{
    const auto saveSoon = [&](int level)
    {
        std::vector<SaveFolder::LargeRecord> records;
        for (const char* name : {"Scores", "Other"})
            records.push_back({Store.GetFullPath(name), [level](Types& types) {
                                   return WriteRecord(types, Scores{{level, {}}});
                               }});
        SaveFolder::Get().WriteSoon(std::move(records));
    };
    save(1);
    const std::string first = Files::ReadText(File);
    saveSoon(2);
    EXPECT_TRUE(Store.FileExists("Other"));
    EXPECT_TRUE(load());
    EXPECT_EQ(Loaded.at(0).LevelReached, 2);
    EXPECT_EQ(Files::ReadText(File + ".bak"), first);

    saveSoon(3);
    save(4); // takes precedence, since it is newer
    EXPECT_TRUE(load());
    EXPECT_EQ(Loaded.at(0).LevelReached, 4);
    {
        FullDisk full;
        saveSoon(5);
        EXPECT_TRUE(load());
    }
    EXPECT_EQ(Loaded.at(0).LevelReached, 5);
    EXPECT_TRUE(Store.IsWaitingToWrite(File));
    saveSoon(6);
    Store.DestroyNow();
    EXPECT_NE(Files::ReadText(File).find("\"LevelReached\":6"), std::string::npos);
}

TEST_F(StoreTest, NamesStayInTheSaveFolder)
{
    for (const char* name : {"", "../Scores", "a/../../b", "/etc/passwd", "..\\b"})
    {
        EXPECT_THROW(Store.Save(1, name), std::invalid_argument) << name;
        int value;
        EXPECT_THROW(Store.TryLoad(name, value), std::invalid_argument) << name;
    }
    EXPECT_EQ(DataRepository::NameWithId("ChallengeData", "a1-b2"), "ChallengeDataa1-b2");
    for (const char* id : {"", "..", "a/b", "a\\b", "a:b"})
        EXPECT_THROW(DataRepository::NameWithId("ChallengeData", id), std::invalid_argument) << id;
}

TEST_F(StoreTest, ResettingLeavesWhatLiesInFolders)
{
    save(1);
    save(2);
    Store.AddLevelEditorLevelDataJsonString("{}", "LevelEditorData/LevelEditorData");
    App.Preferences.Set("volume", 3);
    Store.ResetAllSaveData();
    EXPECT_FALSE(Files::FileExists(File));
    EXPECT_FALSE(Files::FileExists(File + ".bak"));
    EXPECT_TRUE(Store.FileExists("LevelEditorData/LevelEditorData"));
    EXPECT_FALSE(App.Preferences.Has("volume"));
}

TEST_F(StoreTest, ASecondStoreIsRemovedAndTheBranchHasItsOwnFolder)
{
    Object& other = App.World.Create("Other");
    other.Add<DataRepository>();
    EXPECT_EQ(DataRepository::Instance(), &Store);
    EXPECT_FALSE(other.Find<DataRepository>());
    other.Add<ExperimentalBranchManager>().IsExperimentalBranch = true;
    EXPECT_EQ(Store.GetFullPath("A"), App.Settings.Saves + "/experimentalbranch/A.json");
}

} // namespace tarnwick
