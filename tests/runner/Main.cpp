#include "tests/runner/Apart.h"
#include <cstdio>
#include <cstdlib>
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
    return RUN_ALL_TESTS();
}
