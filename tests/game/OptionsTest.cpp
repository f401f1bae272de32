#include "game/Options.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(Options, AreReadInBothSpellings)
{
    const std::pair<const char*, std::map<std::string, std::string>> cases[] = {
        {"--saves a --scene Logo", {{"saves", "a"}, {"scene", "Logo"}}},
        {"--saves=a=b --touch", {{"saves", "a=b"}, {"touch", ""}}},
        {"--gles2 -game_mode=duel", {{"gles2", ""}}},
        {"--chat none --extension=http://a", {{"chat", "none"}, {"extension", "http://a"}}},
        {"-h", {{"help", ""}}}};
    for (const auto& [line, options] : cases)
        EXPECT_EQ(ReadOptions(Split(line, ' ')), options) << line;
}

TEST(Options, WrongOnesAreRefused)
{
    for (const char* line :
         {"--saves", "--saves=", "--saves --touch", "--saves -game_mode=duel", "-saves=a", "--save a", "--touch yes",
          "--touch=no", "-x", "--", "a=b", "--chat localhost:6667", "--chat=http://localhost",
          "--extension irc://localhost", "--chat irc://", "--chat ircs://:6697", "--extension https:///a"})
        EXPECT_THROW(ReadOptions(Split(line, ' ')), std::invalid_argument) << line;
}

TEST(Options, EachSaveFolderHasItsOwnSecrets)
{
    const std::string usual = Folders::Of("tarnwick", {}).PlayerData;
    EXPECT_EQ(KeyringName(usual), "Tarnwick") << "where streamers have stored their logins";
    EXPECT_EQ(KeyringName(usual + "/../tarnwick/"), "Tarnwick");
    EXPECT_NE(KeyringName("/tmp/child"), "Tarnwick");
    EXPECT_EQ(KeyringName("/tmp/child"), KeyringName("/tmp/./child/"));
    EXPECT_NE(KeyringName("/tmp/child"), KeyringName("/tmp/aunt"));
}

} // namespace tarnwick
