#include "engine/web/LineConnection.h"
#include "tests/support/Await.h"
#include "tests/support/ChatServer.h"
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Clock = std::chrono::steady_clock;

bool await(const std::function<bool()>& condition)
{
    return Await(condition, [] {});
}
} // namespace

TEST(LineConnection, SpeaksToARealServerOverTls)
{
    const ChatServer server(true);
    LineConnection line({.Address = server.Address, .Certificates = server.Certificate()});
    line.Send(std::string("PASS ") + RightToken);
    line.Send("NICK somebody");
    line.Send("USER somebody 0 * :Somebody");
    std::vector<std::string> heard;
    EXPECT_TRUE(await(
        [&]
        {
            for (std::string& one : line.Take(3))
                heard.push_back(std::move(one));
            return std::ranges::any_of(heard, [](const std::string& one)
                                       { return one.find(" 001 somebody ") != std::string::npos; });
        }))
        << line.Ending().value_or("");

    LineConnection distrustful({.Address = server.Address});
    ASSERT_TRUE(await([&] { return distrustful.Ending().has_value(); }));
    EXPECT_NE(distrustful.Ending()->find("certificate"), std::string::npos) << *distrustful.Ending();
}

TEST(LineConnection, ReachesThisMachineWithoutAProxy)
{
    ChatServerByHand server;
    setenv("all_proxy", "socks5h://127.0.0.1:1", 1);
    const LineConnection line({.Address = server.Url.substr(6), .IsEncrypted = false});
    EXPECT_TRUE(await([&] { return server.Serve(), server.HasGuest() || line.Ending(); }));
    unsetenv("all_proxy");
    EXPECT_TRUE(server.HasGuest()) << line.Ending().value_or("");
}

TEST(LineConnection, KeepsWhatItTakesWithinBounds)
{
    ChatServerByHand server;
    LineConnection line({.Address = server.Url.substr(6), .IsEncrypted = false});
    ASSERT_TRUE(await([&] { return server.Serve(), server.HasGuest(); }));
    // Lines that are too long or empty, and one that arrives in two parts.
    server.SayRaw(std::string(3 * LineConnection::LongestLine, 'x') + "\r\n\r\n\none\ntw");
    std::vector<std::string> heard;
    const auto hear = [&](size_t count)
    {
        return await(
            [&]
            {
                server.Serve();
                for (std::string& one : line.Take(1000))
                    heard.push_back(std::move(one));
                return heard.size() >= count;
            });
    };
    EXPECT_TRUE(hear(1));
    server.SayRaw("o\r\n");
    EXPECT_TRUE(hear(2));
    EXPECT_EQ(heard, (std::vector<std::string>{"one", "two"}));

    // Sends far more lines than it buffers. Nothing is lost; the rest is read later.
    constexpr size_t many = 5 * LineConnection::MostWaiting;
    std::string flood;
    for (size_t i = 0; i < many; ++i)
        flood += std::to_string(i) + "\n";
    server.SayRaw(flood);
    heard.clear();
    EXPECT_TRUE(hear(many));
    EXPECT_EQ(heard.back(), std::to_string(many - 1));

    EXPECT_FALSE(line.Ending());
    server.HangUp();
    EXPECT_TRUE(await([&] { return line.Ending().has_value(); }));
    line.Send("into nothing");
}

TEST(LineConnection, AServerThatHangsIsAskedAndThenGivenUp)
{
    ChatServerByHand server;
    const LineConnection::Peer peer{.Address = server.Url.substr(6),
                                    .IsEncrypted = false,
                                    .Question = "WHO",
                                    .Patience = std::chrono::milliseconds(300)};
    std::optional<LineConnection> line;
    int replies = 0;
    const auto isAskedAgainAfterReply = [&]
    {
        if (!line || line->Ending()) // a busy machine may reply too late
            line.emplace(peer), replies = 0;
        server.Serve();
        const bool isAsked = std::ranges::count(server.Heard, "WHO") > 0;
        server.Heard.clear();
        if (isAsked && ++replies == 1)
            server.Say("me");
        line->Take(10);
        return replies == 2;
    };
    ASSERT_TRUE(await(isAskedAgainAfterReply));
    ASSERT_TRUE(await([&] { return line->Ending().has_value(); })); // the server is still there
    EXPECT_EQ(line->Ending(), "the server no longer replies");
}

TEST(LineConnection, NobodyWaitsForOneThatIsGivenUp)
{
    const auto began = Clock::now();
    {
        ChatServerByHand silent; // accepts the connection, but does not speak TLS
        LineConnection line({.Address = silent.Url.substr(6)});
        LineConnection nowhere({.Address = "127.0.0.1:1", .IsEncrypted = false});
        EXPECT_TRUE(await([&] { return nowhere.Ending().has_value(); }));
    }
    EXPECT_LT(Clock::now() - began, std::chrono::seconds(5));
}

} // namespace tarnwick
