/*
 * Exercises file helpers, the choice of the player's data folder and stored preferences against
 * the real file system. The fixtures give each test a folder under the temporary directory and
 * delete it before and after, so a run that broke off leaves nothing behind for the next.
 * Preferences live in memory until Flush, which is why those tests reopen or delete the file to
 * see what was really written.
 */
#include "engine/base/Files.h"
#include "engine/base/Preferences.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <pwd.h>
#include <unistd.h>

using namespace tarnwick;
using Strings = std::vector<std::string>;

namespace
{

struct FilesTest : testing::Test
{
    // The process number keeps test processes that run at the same time out of each other's
    // folders.
    std::string Root = testing::TempDir() + "tarnwick-files-" + std::to_string(getpid());

    FilesTest() { Files::Delete(Root); }
    ~FilesTest() override { Files::Delete(Root); }
};

struct PreferencesTest : FilesTest
{
    // The base class is constructed first, so Root already has its value here.
    std::string Path = Root + "/preferences";
};

} // namespace

TEST_F(FilesTest, ListsByPattern)
{
    EXPECT_EQ(Files::List(Root), Strings{});
    // The names are written out of order to show that lists come back sorted, and "/deep/er" has
    // to be created on the way.
    for (const char* name : {"/b.json", "/a.json", "/a.json.bak", "/deep/er/c.json"})
        Files::WriteText(Root + name, name);
    EXPECT_EQ(Files::List(Root, "*.json"), (Strings{Root + "/a.json", Root + "/b.json"}));
    // The question mark stands for one character and the star also for none, so this finds a.json,
    // a.json.bak and b.json.
    EXPECT_EQ(Files::List(Root, "?.json*").size(), 3u);
    EXPECT_EQ(Files::ListTree(Root, "*.json").size(), 3u);
    EXPECT_EQ(Files::ListFolders(Root), Strings{Root + "/deep"});
    EXPECT_EQ(Files::ListFolderTree(Root), (Strings{Root + "/deep", Root + "/deep/er"}));
}

TEST(FoldersTest, AServiceWithoutTheVariableHasItsUsersHome)
{
    const passwd* user = getpwuid(getuid());
    if (!user)
        GTEST_SKIP() << "in some containers, the user has no name and no home";
    const char* home = std::getenv("HOME");
    // A copy is needed, since the text getenv points to may not outlast unsetenv; afterwards the
    // pointer only tells whether HOME was set.
    const std::string usual = home ? home : "";
    unsetenv("HOME");
    unsetenv("XDG_DATA_HOME");
    EXPECT_EQ(Folders::Of("game", {}).PlayerData, std::string(user->pw_dir) + "/.local/share/game");
    if (home)
        setenv("HOME", usual.c_str(), 1);
}

TEST_F(FilesTest, ReplacesWholeFiles)
{
    std::string path = Root + "/new/日本.txt";
    Files::SaveText(path, "a longer text");
    Files::SaveText(path, "short");
    EXPECT_EQ(Files::ReadText(path), "short");
    // Saving must leave no temporary file beside the real one.
    EXPECT_EQ(Files::List(Root + "/new").size(), 1u);
    // ReadText drops a UTF-8 byte order mark, so files from editors that add one read the same.
    Files::WriteText(path, "\xEF\xBB\xBFmarked");
    EXPECT_EQ(Files::ReadText(path), "marked");
    Bytes bytes(200'000, 7);
    Files::WriteBytes(path, bytes);
    EXPECT_EQ(Files::ReadBytes(path), bytes);
}

TEST_F(FilesTest, NeverMovesOrCopiesOntoWhatExists)
{
    Files::WriteText(Root + "/a/1", "one");
    Files::WriteText(Root + "/b/1", "two");
    EXPECT_THROW(Files::Move(Root + "/a/1", Root + "/b/1"), std::runtime_error);
    EXPECT_THROW(Files::Move(Root + "/a", Root + "/b"), std::runtime_error);
    EXPECT_THROW(Files::Copy(Root + "/a/1", Root + "/b/1"), std::runtime_error);
    EXPECT_THROW(Files::Copy(Root + "/a", Root + "/b"), std::runtime_error);
    EXPECT_EQ(Files::ReadText(Root + "/b/1"), "two");

    // The failed attempts above must have left "/a/1" in place, because both of these still start
    // from it. Copy goes first, as Move takes the folder away.
    Files::Copy(Root + "/a", Root + "/c");
    Files::Move(Root + "/a", Root + "/d");
    EXPECT_EQ(Files::ReadText(Root + "/c/1") + Files::ReadText(Root + "/d/1"), "oneone");
    EXPECT_FALSE(Files::FolderExists(Root + "/a"));
    EXPECT_TRUE(Files::Delete(Root + "/c"));
    EXPECT_FALSE(Files::Delete(Root + "/c"));
}

TEST_F(FilesTest, FailuresNameTheFile)
{
    Files::WriteText(Root + "/file", "");
    // The plus turns each lambda into a plain function pointer; without it they would have three
    // different types and could not share a list. They try a missing file, a file used as a folder
    // and a folder read as a file.
    for (auto attempt : {+[](const std::string& root) { Files::ReadText(root + "/none"); },
                         +[](const std::string& root) { Files::WriteText(root + "/file/none", ""); },
                         +[](const std::string& root) { Files::ReadBytes(root); }})
        try
        {
            attempt(Root);
            ADD_FAILURE();
        }
        catch (const std::runtime_error& error)
        {
            EXPECT_NE(std::string(error.what()).find(Root), std::string::npos) << error.what();
        }
}

TEST_F(FilesTest, KeepsNamesFromOutsideInTheirFolder)
{
    EXPECT_EQ(Files::Within("/levels", "mine/first.json"), "/levels/mine/first.json");
    EXPECT_EQ(Files::Within("/levels", "mine/../first"), "/levels/first");
    using namespace std::string_view_literals;
    // The suffix keeps the length of "a\0b" at three; as a plain C string it would end at the zero
    // and pass as "a". Backslashes count as separators too, and "a/../../x" fails because it
    // climbs out on the way.
    for (std::string_view name : {""sv, "."sv, ".."sv, "../x"sv, "a/../../x"sv, "/etc/passwd"sv, "..\\x"sv, "a\0b"sv})
        EXPECT_EQ(Files::Within("/levels", name), std::nullopt) << name;

    // Each unsuitable character becomes one underscore, so "?\n" gives two, while letters of other
    // scripts stay.
    EXPECT_EQ(Files::SafeName("a/b\\c:d*e?\n日本"), "a_b_c_d_e__日本");
    for (const char* name : {"", ".", "..", "a."})
        EXPECT_EQ(Files::SafeName(name).back(), '_');
}

TEST_F(PreferencesTest, OutliveTheProgramOnceFlushed)
{
    // The tab, the line break and the backslash followed by n must each come back as they were,
    // both in a key and in a value.
    const std::string odd = "a\tb\\n\nc";
    {
        Preferences preferences(Path);
        preferences.Set("count", 3);
        preferences.Set("name", "Bo");
        preferences.Set(odd, odd);
        preferences.Set("gone", 1);
        preferences.Delete("gone");
        preferences.Flush();
        // The destructor does not write, so what is set after the last Flush is lost with the
        // object.
        preferences.Set("late", 1);
    }
    Preferences preferences(Path);
    EXPECT_EQ(preferences.Int("count"), 3);
    EXPECT_EQ(preferences.Text("name"), "Bo");
    EXPECT_EQ(preferences.Text(odd), odd);
    EXPECT_FALSE(preferences.Has("gone") || preferences.Has("late"));
    // A value of the wrong kind reads as if it were missing: 0 here, and the given default below.
    EXPECT_EQ(preferences.Int("name"), 0);
    EXPECT_EQ(preferences.Text("count", "none"), "none");
    preferences.DeleteAll();
    preferences.Flush();
    EXPECT_FALSE(Preferences(Path).Has("count"));
}

TEST_F(PreferencesTest, WritesOnlyWhatChanged)
{
    Preferences preferences(Path);
    preferences.Flush();
    EXPECT_FALSE(Files::FileExists(Path));
    preferences.Set("count", 3);
    preferences.Flush();
    // With the file gone, its return would betray a write. Setting the same 3 again is no change,
    // so Flush must not bring it back.
    Files::Delete(Path);
    preferences.Set("count", 3);
    preferences.Flush();
    EXPECT_FALSE(Files::FileExists(Path));
}
