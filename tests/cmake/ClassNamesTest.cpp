#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include <gtest/gtest.h>
#include <map>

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
} // namespace

// If two classes have the same name, the linker silently takes some functions from each, and the program crashes
// somewhere else.
TEST(ClassNames, NoneIsGivenTwice)
{
    std::map<std::string, std::string> homes;
    for (const std::string& folder : Files::ListFolders("."))
    {
        // Each tool is a separate program.
        if (folder.starts_with("./build") || folder.starts_with("./.") || folder == "./data" || folder == "./tools")
            continue;
        for (const char* pattern : {"*.h", "*.cpp"})
            for (const std::string& file : Files::ListTree(folder, pattern))
                for (const std::string& name : sharedClassesIn(Files::ReadText(file)))
                    EXPECT_EQ(homes.emplace(name, file).first->second, file) << name;
    }
    EXPECT_EQ(homes["::tarnwick::App"], "./engine/world/App.h");
}

} // namespace tarnwick
