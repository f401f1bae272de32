#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Files.h"
#include "tests/support/game/GameApp.h"
#include "twitch/VersionNumberManager.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
/// A web server on this machine that answers by hand.
class Storefront
{
public:
    Storefront()
    {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* any = reinterpret_cast<sockaddr*>(&address);
        if (bind(_socket, any, size) || listen(_socket, 1) || getsockname(_socket, any, &size))
            throw std::runtime_error("no port is free");
        Address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    }
    ~Storefront() { close(_socket); }

    /// Does nothing before the request is there.
    void Answer(const std::string& status, const std::string& body)
    {
        if (_asker < 0)
            _asker = accept(_socket, nullptr, nullptr);
        char bytes[1024];
        const ssize_t count = recv(_asker, bytes, sizeof bytes, MSG_DONTWAIT);
        if (count <= 0)
            return;
        Request.assign(bytes, static_cast<size_t>(count));
        const std::string answer = "HTTP/1.0 " + status + "\r\n\r\n" + body;
        send(_asker, answer.data(), answer.size(), MSG_NOSIGNAL);
        close(std::exchange(_asker, -1));
    }

    std::string Address, Request;

private:
    const int _socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    int _asker = -1;
};
} // namespace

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
    Storefront store;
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
        ASSERT_TRUE(app.RunUntil([&] { return store.Answer(one.Status, one.Body), usleep(1000), answers > before; }));
        EXPECT_EQ(
            std::tuple(versions.GetRemoteVersion(), versions.HasNewerMajorVersion(), versions.HasNewerMinorVersion()),
            std::tuple(one.Known, one.Major, one.Minor))
            << one.Body;
    }
    EXPECT_TRUE(store.Request.starts_with("GET /api/1/x/wharf/latest?target=maker%2Fgame&channel_name=osx-universal "))
        << store.Request;
}

} // namespace tarnwick
