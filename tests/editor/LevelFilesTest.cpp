#include "editor/LevelEditorFilesManager.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
using Entries = std::vector<LevelFileEntry>;

/// The level "Edited" is open. Each test adds the other levels that it needs.
class LevelFilesTest : public PlacedObjectsTest
{
protected:
    LevelFilesTest() { Edit("Probe as it"); }

    static LevelEditorFilesManager& Tree() { return *LevelEditorFilesManager::Instance(); }
    void Store(std::initializer_list<const char*> levels)
    {
        for (const char* level : levels)
            Levels().SaveLevelData(level, *Bake("Marker"));
    }
    /// Returns levels, followed by folders, whose names end in "/".
    static Texts All()
    {
        Texts all;
        for (const LevelFileEntry& entry : Tree().GetLevelFilesAndFolders(true))
            all.push_back(entry.PathUnderLevelsFolder + (entry.IsFolder ? "/" : ""));
        return all;
    }
    void Change(int count) { The("it").SetCustomInspectorIntValue("LevelProbe", "Count", count); }
    int Count() { return The("it").Find<LevelProbe>()->Count; }
};
} // namespace

TEST_F(LevelFilesTest, NewOnesAndCopiesGetTheNextFreeName)
{
    Tree().CreateNewFolder();
    Tree().CreateNewFolder();
    Store({"New Folder/New Level", "Pit 3", "Sets 5/One"});
    EXPECT_EQ(Tree().GetUnusedNewFilename(), "New Level") << "one in a folder is not in the way";
    Tree().DuplicateAll({{"Pit 3"}, {"Edited"}, {"Sets 5", true}});
    Tree().DuplicateAll({{"Pit 3"}});
    EXPECT_EQ(All(), (Texts{"Edited 2", "Edited", "New Folder/New Level", "Pit 3", "Pit 4", "Pit 5", "Sets 5/One",
                            "Sets 6/One", "New Folder/", "New Folder 2/", "Sets 5/", "Sets 6/"}));
}

TEST_F(LevelFilesTest, TheEditedLevelKeepsItsUnsavedWorkWhereverItGoes)
{
    Store({"a/b/Other", "c/a/Other"});
    Levels().StoreFolderState("a", true);
    Levels().StoreFolderState("a/b", true);
    int count = 10;
    auto expectItAt = [&](const std::string& path)
    {
        EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), path);
        EXPECT_EQ(Count(), count) << path;
        Change(++count);
        Levels().SaveLevel();
        EXPECT_EQ(Levels().LoadLevelData(path)->RootLevelObject->Children[0].CustomInspectorIntValues->at(0)->Value,
                  count);
        Change(++count);
    };
    Change(count);
    Tree().MoveIntoDirectory({{"Edited"}}, {"a/b", true});
    expectItAt("a/b/Edited");
    LevelFileEntry level{"a/b/Edited"}, folder{"a", true};
    Tree().RenameFile(level, "Mine");
    expectItAt("a/b/Mine");
    EXPECT_EQ(level.GetLevelName(), "Mine");
    Tree().RenameFolder(folder, "z");
    expectItAt("z/b/Mine");
    EXPECT_EQ(folder.PathUnderLevelsFolder, "z");
    Tree().MoveIntoDirectory({{"z", true}}, {"c", true});
    expectItAt("c/z/b/Mine");
    EXPECT_TRUE(Levels().IsFolderPathToggledOpen("c/z") && Levels().IsFolderPathToggledOpen("c/z/b"));
    EXPECT_FALSE(Levels().IsFolderPathToggledOpen("a") || Levels().IsFolderPathToggledOpen("z/b"));
    Tree().MoveIntoDirectory({{"c/z", true}, {"c/a", true}}, {"", true});
    expectItAt("z/b/Mine");
    EXPECT_EQ(All(), (Texts{"a/Other", "z/b/Mine", "z/b/Other", "a/", "c/", "z/", "z/b/"})) << "nothing twice";
    EXPECT_TRUE(Files::FileExists(Tree().FullPathForLevel("z/b/Mine", true) + ".bak"));
    EXPECT_FALSE(Files::FileExists(Tree().FullPathForLevel("Edited", true) + ".bak"));
}

TEST_F(LevelFilesTest, ANameThatLooksLikeAFileIsAName)
{
    Store({"Pit"});
    LevelFileEntry level{"Edited"};
    Tree().RenameFile(level, "Pit.json");
    Game.Frames();
    EXPECT_TRUE(Root->ChildNamed("it")) << "the other level was opened";
    Change(7);
    Levels().SaveLevel();
    EXPECT_EQ(Levels().LoadLevelData("Pit")->RootLevelObject->Children[0].Name, "Marker");
    EXPECT_EQ(All(), (Texts{"Pit", "Pit.json"}));
}

TEST_F(LevelFilesTest, WhatCannotGoThereStays)
{
    Store({"a/b/One", "One", "Two"});
    const Texts before = All();
    Hear({GlobalEvents::LevelEditorFileTreeChanged});
    Tree().MoveIntoDirectory({{"a", true}}, {"a/b", true});
    Tree().MoveIntoDirectory({{"a", true}, {"One"}, {"Gone"}}, {"", true});
    for (const char* name : {"", " ", ".", "..", "../up", "a/One", "a\\b", "what?", "end.", "end ", "Two"})
        for (LevelFileEntry entry : Entries{{"One"}, {"a", true}})
            if (std::string(name) != "Two" || !entry.IsFolder)
            {
                const LevelFileEntry as = entry;
                entry.IsFolder ? Tree().RenameFolder(entry, name) : Tree().RenameFile(entry, name);
                EXPECT_EQ(entry, as) << name;
            }
    LevelFileEntry one{"One"};
    Tree().RenameFile(one, std::string(300, 'x'));
    EXPECT_EQ(All(), before);
    EXPECT_EQ(Heard, Texts());

    Tree().MoveIntoDirectory({{"One"}}, {"a/b", true});
    EXPECT_EQ(Heard.size(), 1u);
    EXPECT_TRUE(Tree().LevelFileExists("a/b/One 2")) << "a taken name gets a number";
}

TEST_F(LevelFilesTest, NothingIsDeletedWhenOneOfThemLiesElsewhere)
{
    Store({"a/One", "Two"});
    const std::string outside = Game.Settings.Saves + "/Outside";
    Files::WriteText(outside + "/Kept.json", "{}");
    std::filesystem::create_directory_symlink(outside, Tree().FullPathForLevel("link", false));
    for (const LevelFileEntry& bad : Entries{{"", true},
                                             {"..", true},
                                             {"a/..", true},
                                             {"../Outside", true},
                                             {"../LevelEditorData/LevelEditorData"},
                                             {"link/Kept"}})
        EXPECT_THROW(Tree().DeleteAll({{"Two"}, bad}), std::invalid_argument) << bad.PathUnderLevelsFolder;
    EXPECT_TRUE(Tree().LevelFileExists("Two") && Files::FileExists(outside + "/Kept.json"));

    Hear({GlobalEvents::LevelEditorFileTreeChanged});
    Tree().DeleteAll({{"a", true}, {"a/One"}, {"Edited"}});
    EXPECT_EQ(Heard.size(), 1u);
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Two") << "another one is opened";
}

TEST_F(LevelFilesTest, WhatAFullDiskDoesNotTakeStaysInPlace)
{
    const std::string file = Tree().FullPathForLevel("Edited", true);
    Store({"a/One"});
    Files::CreateFolder(file + ".new"); // makes writing the file fail
    Change(7);
    LevelFileEntry level{"Edited"};
    Tree().RenameFile(level, "Mine");
    Tree().MoveIntoDirectory({level}, {"a", true});
    EXPECT_EQ(level.PathUnderLevelsFolder, "Edited");
    EXPECT_EQ(Levels().GetCurrentlyEditedLevelPath(), "Edited");
    EXPECT_EQ(Count(), 7);
    Files::Delete(file + ".new");
    Levels().SaveLevel();
    Tree().RenameFile(level, "Mine");
    EXPECT_EQ(All(), (Texts{"Mine", "a/One", "a/"}));
    EXPECT_EQ(Count(), 7);
}

} // namespace tarnwick
