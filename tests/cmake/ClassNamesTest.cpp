#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace tarnwick
{

namespace
{
/// Returns the classes and enumerations in a source file that are visible to the whole program. It only understands the
/// project's own formatting.
std::vector<std::string> sharedClassesIn(const std::string& text)
{
    std::vector<std::string> names, scopes{"::"};
    for (const std::string& line : Split(text, '\n'))
    {
        const std::vector<std::string> words = Split(Replace(line, "enum class ", "enum "), ' ');
        if (line.empty() || line.find_first_of(";=") != std::string::npos)
            continue;
        if (words[0] == "namespace")
            scopes.push_back(scopes.back() + (words.size() > 1 ? words[1] : "(unnamed)") + "::");
        else if (line.starts_with("} // namespace") && scopes.size() > 1)
            scopes.pop_back();
        else if ((words[0] == "class" || words[0] == "struct" || words[0] == "enum") && words.size() > 1 &&
                 words[1].find('<') == std::string::npos && scopes.back().find("(unnamed)") == std::string::npos)
            names.push_back(scopes.back() + words[1]);
    }
    return names;
}

/// Returns every source file of the game and its tests.
std::vector<std::string> sources()
{
    std::vector<std::string> files;
    for (const std::string& folder : Files::ListFolders("."))
    {
        // Each tool is a separate program.
        if (folder.starts_with("./build") || folder.starts_with("./.") || folder == "./data" || folder == "./tools")
            continue;
        for (const char* pattern : {"*.h", "*.cpp"})
            std::ranges::move(Files::ListTree(folder, pattern), std::back_inserter(files));
    }
    return files;
}
} // namespace

// If two classes have the same name, the linker silently takes some functions from each, and the program crashes
// somewhere else.
TEST(ClassNames, NoneIsGivenTwice)
{
    std::map<std::string, std::string> homes;
    for (const std::string& file : sources())
        for (const std::string& name : sharedClassesIn(Files::ReadText(file)))
            EXPECT_EQ(homes.emplace(name, file).first->second, file) << name;
    EXPECT_EQ(homes["::tarnwick::App"], "./src/engine/world/App.h");
}

TEST(Conventions, MentionOnlyNamesThatExist)
{
    const auto isOther = [](char c) { return !std::isalnum(static_cast<unsigned char>(c)) && c != '_'; };
    std::set<std::string> known;
    for (const std::string& file : sources())
    {
        if (file.starts_with("./tests/"))
            continue;
        std::string text = Files::ReadText(file);
        std::ranges::replace_if(text, isOther, ' ');
        std::ranges::move(Split(text, ' '), std::inserter(known, known.end()));
    }
    const std::vector<std::string> parts = Split(Files::ReadText("docs/conventions.md"), '`');
    size_t names = 0;
    for (size_t i = 1; i < parts.size(); i += 2)
        for (const std::string& name : Split(Replace(parts[i], "::", " "), ' '))
            if (std::ranges::none_of(name, isOther))
            {
                EXPECT_TRUE(known.contains(name)) << name;
                ++names;
            }
    EXPECT_GT(names, 60u);
}

} // namespace tarnwick
