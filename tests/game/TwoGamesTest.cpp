#include "engine/app/TestApp.h"
#include "engine/base/FolderLock.h"
#include "tests/backend/BackendRig.h"
#include <cstdio>
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(TwoGames, DoNotUseTheSameSaves)
{
    TestApp app;
    const FolderLock first(app.Settings.Saves);
    const std::string command =
        "env -u DISPLAY '" + BuiltProgram("game/tarnwick") + "' --saves '" + app.Settings.Saves + "' 2>&1";
    FILE* second = popen(command.c_str(), "r");
    ASSERT_TRUE(second);
    std::string said;
    for (int c = 0; (c = std::fgetc(second)) != EOF;)
        said += static_cast<char>(c);
    EXPECT_NE(pclose(second), 0);
    EXPECT_NE(said.find("already running"), std::string::npos) << said;
    EXPECT_NE(said.find("kill -9 " + std::to_string(getpid()) + "\n"), std::string::npos) << said;
}

} // namespace tarnwick
