#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Files.h"
#include "tests/support/WebServerByHand.h"
#include "tests/support/game/GameApp.h"
#include "twitch/VersionNumberManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(Version, IsReadAndComparedPartByPart)
{
    GameApp app;
    Files::WriteText(app.Settings.Saves + "/version.txt", "\uFEFF1.2.3.4\u200B\r\n");
    app.Resources.Folders.insert(app.Resources.Folders.begin(), app.Settings.Saves);
    const auto& versions = app.AddManager<VersionNumberManager>();
    EXPECT_EQ(versions.GetUserFacingVersionDescription(), "Version: 1.2.3.4");
    const std::pair<const char*, int> others[] = {{"1.2.4", 1}, {"1.10", 1}, {"1.x.2.9", -1},
                                                  {"1.2", 0},   {"7", 0},    {"", 0}};
    for (const auto& [other, sign] : others)
    {
        EXPECT_EQ(versions.IsCurrentVersionOlderThan(other), sign > 0) << other;
        EXPECT_EQ(versions.IsCurrentVersionNewerThan(other), sign < 0) << other;
    }
}

TEST(Version, TheStoreTellsOfNewerOnes)
{
    GameApp app;
    WebServerByHand store;
    VersionNumberManager& versions = *VersionNumberManager::Instance();
    versions.SetVersionString("1.2.3.4");
    versions.StorefrontAddress = store.Address;
    versions.StorefrontTarget = "maker/game";
    int answers = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::RemoteVersionLoaded, Callback<>([&] { ++answers; }));
    const struct
    {
        std::string Status, Body, Known;
        bool Major, Minor;
    } cases[] = {{"200 OK", R"({"latest":"1.2.2.9"})", "1.2.2.9", false, false},
                 {"200 OK", R"({"latest":"2.0.0"})", "2.0.0", false, false},
                 {"200 OK", R"({"latest":"1.2.4.0"})", "1.2.4.0", false, true},
                 {"200 OK", R"({"latest":"1.3.0.0"})", "1.3.0.0", true, false},
                 {"200 OK", R"({"latest":")", "1.3.0.0", true, false},
                 {"500 Oh", R"({"latest":"1.0.0.0"})", "1.3.0.0", true, false}};
    for (const auto& one : cases)
    {
        const int before = answers;
        versions.LoadRemoteVersion();
        ASSERT_TRUE(
            app.RunUntil([&] { return store.Answer(one.Status, one.Body), usleep(1000), answers > before; }, 100));
        EXPECT_EQ(
            std::tuple(versions.GetRemoteVersion(), versions.HasNewerMajorVersion(), versions.HasNewerMinorVersion()),
            std::tuple(one.Known, one.Major, one.Minor))
            << one.Body;
    }
    EXPECT_TRUE(store.Request.starts_with("GET /api/1/x/wharf/latest?target=maker%2Fgame&channel_name=osx-universal "))
        << store.Request;
}

} // namespace tarnwick
