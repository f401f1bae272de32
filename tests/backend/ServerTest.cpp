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
    /// Returns the status of the server's answer, or 0.
    int Hear() const
    {
        char line[sizeof "HTTP/1.1 200"]{};
        return recv(_socket, line, sizeof line - 1, MSG_WAITALL) == sizeof line - 1 ? std::atoi(line + 9) : 0;
    }
    /// Returns what follows the status, until the server closes the connection.
    std::string HearRest() const
    {
        std::string rest(4096, '\0');
        rest.resize(static_cast<size_t>(std::max<ssize_t>(recv(_socket, rest.data(), rest.size(), MSG_WAITALL), 0)));
        return rest;
    }
    /// Waits until the server closes the connection.
    bool IsSentAway(int flags = 0) const
    {
        char byte;
        const ssize_t count = recv(_socket, &byte, 1, flags);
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

TEST(BackendServer, CompressesAndUnpacksNothing)
{
    const BackendRig backend;
    const Stranger client(backend.Server->Url(), "127.0.0.1");
    client.Say("POST /GetLoginChallenge HTTP/1.1\r\nAccept-Encoding: gzip, br\r\nContent-Encoding: br\r\n"
               "Content-Length: 2\r\n\r\n{}");
    EXPECT_EQ(client.Hear(), 200) << "the fields are taken as they are";
    EXPECT_NE(client.HearRest().find("{\"Challenge\":"), std::string::npos);
}

TEST(BackendServer, NobodyGetsRoundLimitsWithAnAddressOfTheirOwnChoice)
{
    const BackendRig backend;
    const std::string greedy = "203.0.113.5", other = "198.51.100.7", name = "X-Forwarded-For: ";
    for (const std::string& address : {greedy, std::string("127.0.0.2")})
        while (backend.Service->Answer("GetLoginChallenge", "", address, "{}").Status == 200)
            ;
    const struct
    {
        std::string Lines;
        const char* From;
        int Status;
    } cases[] = {
        {"", "127.0.0.1", 200},
        {name + greedy + "\r\n", "127.0.0.1", 429},
        {name + other + "\r\n" + name + greedy + "\r\n", "127.0.0.1", 429},
        {name + greedy + "\r\n" + name + other + "\r\n", "127.0.0.1", 200},
        {name + greedy + "\r\nX: y\r\nx-forwarded-for:" + greedy + " , " + other + "\r\n", "127.0.0.1", 200},
        {name + other + ", " + greedy + "\r\n", "127.0.0.1", 429},
        {name + other + "\r\n", "127.0.0.2", 429}, // not from a web server on this machine
        {name + greedy + "\r\n", "127.0.0.3", 200},
    };
    for (const auto& each : cases)
    {
        const Stranger client(backend.Server->Url(), each.From);
        client.Say("POST /GetLoginChallenge HTTP/1.1\r\n" + each.Lines + "Content-Length: 2\r\n\r\n{}");
        EXPECT_EQ(client.Hear(), each.Status) << each.From << '\n' << each.Lines;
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
        settings.Listen = "127.0.0.1:0"; // as before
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

TEST(BackendServer, TheSilentGiveWayIfTheSystemAllowsNoMoreThreads)
{
    const BackendRig backend;
    std::vector<std::unique_ptr<Stranger>> idlers;
    const auto come = [&](int count)
    {
        for (int i = 0; i < count; ++i)
            idlers.push_back(std::make_unique<Stranger>(backend.Server->Url(), "127.0.1.1"));
        const auto begin = std::chrono::steady_clock::now();
        EXPECT_EQ(backend.Ask("GetLoginChallenge", "", "{}").Status, 200);
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(3));
    };
    come(10);
    pthread_attr_t usual, endless;
    pthread_getattr_default_np(&usual);
    pthread_getattr_default_np(&endless);
    pthread_attr_setstacksize(&endless, SIZE_MAX / 4); // no thread can start with such a stack
    pthread_setattr_default_np(&endless);
    come(5);
    EXPECT_TRUE(idlers.front()->IsSentAway());
    pthread_setattr_default_np(&usual);
    const size_t former = idlers.size();
    come(20);
    for (size_t i = former; i < idlers.size(); ++i)
        EXPECT_FALSE(idlers[i]->IsSentAway(MSG_DONTWAIT)) << i;
}

} // namespace tarnwick
