#include "tests/backend/BackendRig.h"
#include <arpa/inet.h>
#include <chrono>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
/// A client on this machine that does not follow the game's protocol.
class Stranger
{
public:
    Stranger(const std::string& url, const char* from)
    {
        sockaddr_in here{}, there{};
        here.sin_family = there.sin_family = AF_INET;
        inet_pton(AF_INET, from, &here.sin_addr);
        inet_pton(AF_INET, "127.0.0.1", &there.sin_addr);
        there.sin_port = htons(static_cast<uint16_t>(std::stoi(url.substr(url.rfind(':') + 1))));
        const timeval patience{5, 0};
        for (const int way : {SO_RCVTIMEO, SO_SNDTIMEO})
            setsockopt(_socket, SOL_SOCKET, way, &patience, sizeof patience);
        EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&here), sizeof here), 0);
        EXPECT_EQ(connect(_socket, reinterpret_cast<sockaddr*>(&there), sizeof there), 0);
    }
    ~Stranger() { close(_socket); }
    Stranger(const Stranger&) = delete;

    bool Say(const std::string& text) const
    {
        return send(_socket, text.data(), text.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(text.size());
    }
    /// Waits until the server closes the connection.
    bool IsSentAway() const
    {
        char byte;
        const ssize_t count = recv(_socket, &byte, 1, 0);
        return count == 0 || (count < 0 && errno == ECONNRESET);
    }

private:
    const int _socket = socket(AF_INET, SOCK_STREAM, 0);
};
} // namespace

TEST(BackendServer, TakesNoHeadWithoutEnd)
{
    const BackendRig backend;
    for (const std::string& piece : {std::string(4096, 'x'), "X: " + std::string(100, 'y') + "\r\n"})
    {
        const Stranger stranger(backend.Server->Url(), "127.0.0.1");
        stranger.Say("POST /GetTitleData HTTP/1.1\r\n");
        size_t taken = 0;
        while (taken < 64 << 20 && stranger.Say(piece))
            taken += piece.size();
        EXPECT_LT(taken, 64u << 20);
    }
}

TEST(BackendServer, ThoseWhoNeverFinishLeaveRoomForOthers)
{
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    for (const auto& [addresses, connections] : {std::pair(1, 300), std::pair(24, 50)})
    {
        const BackendRig backend;
        BackendSettings settings;
        settings.ConnectionsPerAddress = 60;
        backend.Server->Use(settings);
        std::vector<std::unique_ptr<Stranger>> idlers;
        for (int i = 0; i < addresses * connections; ++i)
            idlers.push_back(std::make_unique<Stranger>(backend.Server->Url(),
                                                        ("127.0.1." + std::to_string(1 + i % addresses)).c_str()));
        const auto begin = std::chrono::steady_clock::now();
        EXPECT_EQ(backend.TryToLogIn("ada").Status, 200);
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(3));
        EXPECT_TRUE(idlers.front()->IsSentAway());
    }
}

} // namespace tarnwick
