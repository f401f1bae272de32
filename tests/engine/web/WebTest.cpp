#include "engine/web/Web.h"
#include "engine/app/TestApp.h"
#include "tests/support/Await.h"
#include "tests/support/WebServer.h"
#include "tests/support/WebServerByHand.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <thread>

namespace tarnwick
{

namespace
{
class WebTest : public testing::Test
{
public:
    TestApp App;
    WebServer Server;
    tarnwick::Web& Web = App.Get<tarnwick::Web>();
    std::vector<WebAnswer> Answers;

    Callback<const WebAnswer&> Keep()
    {
        return Callback<const WebAnswer&>([this](const WebAnswer& answer) { Answers.push_back(answer); });
    }
    bool AwaitAnswers(size_t count)
    {
        return Await([&] { return Answers.size() >= count; }, [this] { Server.Serve(), App.Frames(); }) &&
               Answers.size() == count;
    }
};
} // namespace

TEST_F(WebTest, PostsAndTellsRefusalsFromFailures)
{
    Server.Answer = [](const WebServer::Request& request) -> std::optional<std::string>
    {
        if (request.Path == "/Long")
            return WebServer::Says(std::string(1001, 'x'));
        if (request.Path == "/Away")
            return "HTTP/1.1 302 Found\r\nLocation: /Elsewhere\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
        if (request.Path == "/Nonsense")
            return "\x01\x02\xFF";
        return request.Path == "/No" ? WebServer::Says("why", "403 Forbidden")
                                     : WebServer::Says("[" + request.Body + "]");
    };
    const struct
    {
        const char* Path;
        int Status;
        const char* Body;
        bool Fails;
    } cases[] = {{"/Yes", 200, "[words]", false},
                 {"/No", 403, "why", false},
                 {"/Away", 302, "", false},
                 {"/Long", 200, "", true},
                 {"/Nonsense", 0, "", true}};
    for (const auto& one : cases)
    {
        Answers.clear();
        Web.Post({.Url = Server.Address + one.Path, .Body = "words", .Headers = {"Who: me"}, .LargestAnswer = 1000},
                 Keep());
        EXPECT_TRUE(Answers.empty()) << "inside the call";
        ASSERT_TRUE(AwaitAnswers(1)) << one.Path;
        EXPECT_EQ(Answers[0].Status, one.Status) << one.Path;
        EXPECT_EQ(Answers[0].Body, one.Body) << one.Path;
        EXPECT_EQ(!Answers[0].Error.empty(), one.Fails) << one.Path << ": " << Answers[0].Error;
    }
    EXPECT_NE(Server.Requests[0].Head.find("\r\nWho: me"), std::string::npos);
    EXPECT_EQ(Server.Requests.size(), std::size(cases)) << "what is posted goes nowhere else";
}

TEST_F(WebTest, KnowsWhomAnAddressMeansHoweverItIsWritten)
{
    const std::pair<const char*, const char*> cases[] = {
        {"https://games.example:8085/a/b", "games.example"},
        {"games.example", "games.example"},
        {"http://games.example:1@evil.example", "evil.example"},
        {"http:/evil.example/x://games.example", "evil.example"},
        {"http://evil.example?@games.example", "evil.example"},
        {"http://[::1]:8085", "[::1]"},
        {"", ""},
    };
    for (const auto& [url, host] : cases)
        EXPECT_EQ(Web::HostOf(url), host) << url;
}

TEST_F(WebTest, OneServerCanBeReachedElsewhereThanItsNameSays)
{
    Server.Answer = [](const WebServer::Request&) { return WebServer::Says("here"); };
    Web.Redirect("http://games.invalid:8085", Server.Address.substr(7));
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    Web.Get("http://games.invalid:8085/a", Keep());
    Web.Get("http://games.invalid/a", Keep());
    Web.Get(Server.Address + "/a", Keep());
    const bool hasAll = AwaitAnswers(3);
    unsetenv("http_proxy");
    ASSERT_TRUE(hasAll);
    EXPECT_EQ(std::ranges::count(Answers, "here", &WebAnswer::Body), 2);
    EXPECT_NE(Server.Requests[0].Head.find("Host: games.invalid:8085"), std::string::npos);
}

TEST_F(WebTest, AProxyIsOnlyUsedForOtherMachines)
{
    const std::string port = Server.Address.substr(Server.Address.rfind(':'));
    Server.Answer = [&](const WebServer::Request& request)
    {
        const size_t redirects = request.Path.find("?to=");
        return redirects == std::string::npos
                   ? WebServer::Says(request.Path)
                   : "HTTP/1.1 302 Found\r\nLocation: http://" + request.Path.substr(redirects + 4) + port +
                         "/a\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
    };
    setenv("http_proxy", Server.Address.c_str(), 1);
    const struct
    {
        const char *Url, *WithoutProxy;
        bool UsesProxy;
    } cases[] = {{"games.invalid/a", nullptr, true},
                 {"127.games.invalid/a", nullptr, true},
                 {"localhost.games.invalid/a", nullptr, true},
                 {"127.0.0.1/a", nullptr, false},
                 {"127.0.0.1/a", "games.invalid", false},
                 {"127.0.0.1/a", "*", false},
                 {"somebody@127.1/a", nullptr, false},
                 {"LocalHost/a", nullptr, false},
                 {"0.0.0.0/a", nullptr, false},
                 {"localhost/?to=games.invalid", nullptr, true},
                 {"games.invalid/?to=localhost", nullptr, false}};
    for (const auto& one : cases)
    {
        if (one.WithoutProxy)
            setenv("no_proxy", one.WithoutProxy, 1);
        else
            unsetenv("no_proxy");
        std::string url = std::string("http://") + one.Url;
        url.insert(url.find('/', 7), port);
        Answers.clear();
        Web.Get(url, Keep());
        if (!AwaitAnswers(1))
        {
            ADD_FAILURE() << one.Url;
            break;
        }
        EXPECT_EQ(Answers[0].Error, "") << one.Url;
        EXPECT_EQ(Answers[0].Body.starts_with("http://"), one.UsesProxy)
            << one.Url << ": only a proxy gets the whole URL";
    }
    unsetenv("http_proxy");
    unsetenv("no_proxy");
}

TEST_F(WebTest, SilenceEndsAndHoldsNobodyUp)
{
    Server.Answer = [](const WebServer::Request& request)
    { return request.Path == "/Silent" ? std::nullopt : std::optional(WebServer::Says("here")); };
    Web.Post({.Url = Server.Address + "/Silent", .SecondsToWait = 1}, Keep());
    Web.Get(Server.Address + "/Quick", Keep());
    ASSERT_TRUE(AwaitAnswers(1));
    EXPECT_EQ(Answers[0].Body, "here");
    Web.Get(WebRequest{.Url = Server.Address + "/Silent", .SecondsToWait = 1}, Keep());
    Web.Post({.Url = "file:///etc/hostname"}, Keep());
    ASSERT_TRUE(AwaitAnswers(4));
    for (int i = 1; i < 4; ++i)
        EXPECT_NE(Answers[i].Error, "");
}

TEST_F(WebTest, AFileMayArriveSlowlyButNotInDrops)
{
    for (const size_t piece : {2000, 2})
    {
        constexpr int pieces = 12;
        WebServerByHand slow;
        Answers.clear();
        Web.Get(WebRequest{.Url = slow.Address, .SecondsToWait = 1}, Keep());
        slow.Say("HTTP/1.0 200 OK\r\nContent-Length: " + std::to_string(piece * pieces) + "\r\n\r\n");
        for (int i = 0; i < pieces; ++i)
        {
            slow.Say(std::string(piece, 'x'));
            std::this_thread::sleep_for(std::chrono::milliseconds(250));
        }
        ASSERT_TRUE(AwaitAnswers(1));
        EXPECT_EQ(Answers[0].Body.size(), piece > 2 ? piece * pieces : 0);
    }
}

TEST_F(WebTest, AnAnswerThatIsTooLongIsNotAwaited)
{
    for (const std::string& answer : {std::string("Content-Length: 1001\r\n\r\n"), "\r\n" + std::string(1001, 'x')})
    {
        WebServerByHand server;
        Answers.clear();
        Web.Get(WebRequest{.Url = server.Address, .SecondsToWait = 1, .LargestAnswer = 1000}, Keep());
        server.Say("HTTP/1.0 200 OK\r\n" + answer);
        ASSERT_TRUE(AwaitAnswers(1));
        EXPECT_EQ(Answers[0].Error, "the answer is too long") << answer;
    }
}

TEST_F(WebTest, TheEndWaitsOnlyForWhatMustArrive)
{
    const auto secondsToEnd = [this](const char* path, bool isAwaited)
    {
        auto app = std::make_unique<TestApp>();
        app->Get<tarnwick::Web>().Post({.Url = Server.Address + path, .IsAwaitedAtEnd = isAwaited}, {});
        const auto start = std::chrono::steady_clock::now();
        std::atomic<bool> isOver = false;
        std::thread server(
            [&]
            {
                while (!isOver)
                    Server.Serve(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
            });
        app.reset();
        isOver = true;
        server.join();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    Server.Answer = [](const WebServer::Request& request)
    { return request.Path == "/Silent" ? std::nullopt : std::optional(WebServer::Says("")); };
    EXPECT_LT(secondsToEnd("/Silent", false), 1);
    const size_t before = Server.Requests.size();
    EXPECT_LT(secondsToEnd("/Last", true), 1);
    EXPECT_EQ(Server.Requests.size(), before + 1);
    EXPECT_GE(secondsToEnd("/Silent", true), 1.9);
}

} // namespace tarnwick
