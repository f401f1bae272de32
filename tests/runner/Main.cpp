#include "tests/runner/Apart.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <string>
#include <unistd.h>

namespace
{
/// Returns a name such as "core/audio/AudioManagerTest", regardless of how the path was passed to the compiler.
std::string nameOf(const std::string& file)
{
    const size_t start = file.rfind("tests/") + 6;
    return file.substr(start, file.rfind('.') - start);
}

std::set<std::string>& filesApart()
{
    static std::set<std::string> files;
    return files;
}

/// Prints a line for each process to start: its name, and the filter for its tests. Includes only tests that have the
/// word in "folder/File:Suite.Name".
void listRuns(const std::string& word)
{
    std::map<std::string, std::string> runs;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s)
    {
        const testing::TestSuite& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t)
        {
            const std::string file = nameOf(suite.GetTestInfo(t)->file());
            const std::string test = std::string(suite.name()) + "." + suite.GetTestInfo(t)->name();
            const std::string whole = file + ":" + test;
            if (whole.find(word) != std::string::npos)
                runs[filesApart().contains(file) ? whole : file] += test + ":";
        }
    }
    for (const auto& [name, filter] : runs)
        std::printf("%s %s\n", name.c_str(), filter.c_str());
}

/// Gives the process its own folder for temporary files, so that runs of several people on one machine do not meet.
/// After a failure, it keeps what the tests have left there.
int runInOwnFolder()
{
    std::string folder = testing::TempDir();
    if (folder.size() > 50 || folder.find(' ') != std::string::npos)
        folder = "/tmp/"; // the path of a socket must be short, and some libraries split theirs at spaces
    folder += "tarnwick-XXXXXX";
    if (!mkdtemp(folder.data()))
    {
        std::perror(("Cannot create " + folder).c_str());
        return 1;
    }
    std::filesystem::permissions(folder, std::filesystem::perms(0755)); // some servers give up root's rights
    setenv("TMPDIR", folder.c_str(), 1);
    const int result = RUN_ALL_TESTS();
    std::error_code error;
    if (result != 0)
    {
        if (!std::filesystem::remove(folder, error)) // only possible if it is empty
            std::printf("The failed tests have left files in %s\n", folder.c_str());
    }
    else
        // A server that is still ending can delete files of its own at the same time, which counts as an error.
        for (int tries = 0; tries < 100 && std::filesystem::exists(folder, error); ++tries)
            std::filesystem::remove_all(folder, error);
    return result;
}

/// Without this, a test that ends the process would pass, and so would all tests after it.
void failIfCutShort()
{
    if (testing::UnitTest::GetInstance()->current_test_info())
    {
        std::puts("The process was ended in the middle of a test.");
        std::fflush(stdout);
        _exit(1);
    }
}
} // namespace

bool tarnwick::RunApart(const char* file) { return filesApart().insert(nameOf(file)).second; }

int main(int count, char** values)
{
    testing::InitGoogleTest(&count, values);
    if (count > 1 && std::string(values[1]) == "--list-runs")
    {
        listRuns(count > 2 ? values[2] : "");
        return 0;
    }
    std::atexit(failIfCutShort);
    setenv("TZ", "UTC", 1); // panels show local dates
    return runInOwnFolder();
}
