/*
 * Reads the sources under src as text and checks that no folder includes from a floor above its
 * own. Each folder name is mapped to a floor, and every include found is looked up by the first
 * part of its path.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <map>

namespace tarnwick
{

TEST(Floors, NothingIncludesAHigherOne)
{
    const char* floors[] = {
        "engine", "core voxel net",
        "robot combat ai upgrades level flow match presentation ui editor story online modes twitch",
        "game backend tools tests benches"};
    // The index of the row is the floor: engine is on 0, core on 1, flow on 2 and game on 3.
    std::map<std::string, int> floorOf;
    for (int floor = 0; floor < 4; ++floor)
        for (const std::string& folder : Split(floors[floor], ' '))
            floorOf[folder] = floor;

    int includes = 0;
    for (const auto& [folder, floor] : floorOf)
    {
        // The top floor may include everything, so there is nothing to check.
        if (floor == 3 || !Files::FolderExists("src/" + folder))
            continue;
        for (const auto& file : std::filesystem::recursive_directory_iterator("src/" + folder))
            if (file.path().extension() == ".h" || file.path().extension() == ".cpp")
                for (const std::string& line : Split(Files::ReadText(file.path()), '\n'))
                {
                    // What stands before the quote or bracket must be #include once spaces are
                    // removed, so "#  include" counts too.
                    const size_t open = line.find_first_of("\"<");
                    if (open == std::string::npos || Replace(line.substr(0, open), " ", "") != "#include")
                        continue;
                    const std::filesystem::path path =
                        line.substr(open + 1, line.find_first_of("\">", open + 1) - open - 1);
                    if (line[open] == '<' && !Files::FileExists("src" / path))
                        continue; // a library's header
                    ++includes;
                    // Includes paths that are not relative to src.
                    const auto included = floorOf.find(*path.lexically_normal().begin());
                    // An include of flow/LevelManager.h from core fails, because 2 is above 1.
                    // Unknown folders fail as well.
                    EXPECT_TRUE(included != floorOf.end() && included->second <= floor) << file.path() << ": " << line;
                }
    }
    // With no sources found, the loops would pass without checking anything.
    EXPECT_GT(includes, 0) << "tests run in the root of the tree";
}

} // namespace tarnwick
