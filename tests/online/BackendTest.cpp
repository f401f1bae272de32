#include "online/Backend.h"
#include "engine/app/TestApp.h"
#include "online/MultiplayerLoginManager.h"
#include "tests/support/game/BackendOfTest.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class BackendTest : public testing::Test
{
public:
    TestApp App;
    BackendOfTest There;
    std::optional<BackendAnswer> Answer;

    void Call(const char* operation)
    {
        Answer.reset();
        Backend::Call(operation, Backend::Fields({{"Keys", Backend::Texts({"a", "b"})}}),
                      Callback<const BackendAnswer&>([this](const BackendAnswer& answer) { Answer = answer; }));
        EXPECT_FALSE(Answer) << "inside the call";
        ASSERT_TRUE(There.ServeUntil(App, [this] { return Answer.has_value(); })) << operation;
    }
    bool LastCallHad(const std::string& header) const
    {
        return There.Server.Requests.back().Head.find(header) != std::string::npos;
    }
};
} // namespace

TEST_F(BackendTest, KeepsTheTicketToItself)
{
    There.Answers = {{"LogIn", R"({"PlayFabId":"me","SessionTicket":"t1"})"},
                     {"Ask", R"({"Data":{"x":{"Value":"y"}}})"}};
    Call("Ask");
    EXPECT_FALSE(Backend::IsLoggedIn());
    EXPECT_FALSE(LastCallHad("Authorization"));
    Call("LogIn");
    EXPECT_TRUE(Backend::IsLoggedIn());
    EXPECT_EQ(WriteJson(Answer->Result), R"({"PlayFabId":"me"})");
    Call("Ask");
    EXPECT_EQ(There.LastOf("Ask"), R"({"Keys":["a","b"]})");
    EXPECT_TRUE(LastCallHad("Authorization: Bearer t1"));
    EXPECT_EQ(Answer->Text({"Data", "x", "Value"}), "y");
    EXPECT_EQ(Answer->Text({"Data", "z", "Value"}), std::nullopt);

    There.Answers["LoginWithSteam"] = R"({"PlayFabId":"me","SessionTicket":"t2"})";
    There.Refusals["Ask"] = {"401 Unauthorized", R"({"Error":"NotAuthenticated"})"};
    Call("Ask");
    EXPECT_FALSE(Backend::IsLoggedIn()) << "even a new login does not help";
}

TEST_F(BackendTest, RenewsALoginThatHasExpiredOnceForAllCalls)
{
    const auto logInAs = [&](const std::string& ticket)
    { There.Answers["LoginWithSteam"] = R"({"PlayFabId":"me","SessionTicket":")" + ticket + "\"}"; };
    std::string valid = "new";
    There.Server.Answer = [&, before =
                                  There.Server.Answer](const WebServer::Request& request) -> std::optional<std::string>
    {
        if (request.Path.starts_with("/Ask") && request.Head.find("Bearer " + valid) == std::string::npos)
            return WebServer::Says(R"({"Error":"NotAuthenticated"})", "401 Unauthorized");
        return before(request);
    };
    There.Answers["AskOne"] = There.Answers["AskTwo"] = R"({"Is":"there"})";
    logInAs("old");
    Call("LoginWithSteam");
    logInAs("new");
    std::vector<std::string> answers;
    const auto askBoth = [&]
    {
        answers.clear();
        for (const char* operation : {"AskOne", "AskTwo"})
            Backend::Call(operation, Node::MakeRecord(),
                          Backend::WhenDone(
                              [&](const BackendAnswer& answer)
                              { answers.push_back(answer.HasFailed() ? answer.ErrorName : *answer.Text({"Is"})); }));
        ASSERT_TRUE(There.ServeUntil(App, [&] { return answers.size() == 2; }));
    };
    App.Types.Add<MultiplayerLoginManager>();
    const auto& player = App.World.Create("Player").Add<MultiplayerLoginManager>();
    askBoth();
    EXPECT_EQ(answers, (std::vector<std::string>{"there", "there"}));
    EXPECT_EQ(There.CountOf("LoginWithSteam"), 2);
    EXPECT_EQ(player.GetLocalPlayFabID(), "me") << "the host may have deleted the old account";

    valid = "newest"; // a day later, during an outage
    There.Refusals["LoginWithSteam"] = {"503 Oh", ""};
    askBoth();
    EXPECT_EQ(answers, (std::vector<std::string>{"ServiceUnavailable", "ServiceUnavailable"}));
    There.Refusals.clear();
    logInAs("newest");
    askBoth();
    EXPECT_EQ(answers, (std::vector<std::string>{"there", "there"}));
}

TEST_F(BackendTest, WhateverItSaysIsAnAnswer)
{
    const std::string deep(100'000, '[');
    const struct
    {
        const char *Status, *Body;
        BackendError Error;
        const char* Name;
    } cases[] = {
        {"200 OK", "{}", BackendError::None, ""},
        {"200 OK", "[]", BackendError::ConnectionError, "ConnectionError"},
        {"200 OK", "", BackendError::ConnectionError, "ConnectionError"},
        {"200 OK", deep.c_str(), BackendError::ConnectionError, "ConnectionError"},
        {"502 Bad Gateway", "<html>", BackendError::ServiceUnavailable, "ServiceUnavailable"},
        {"403 No", R"({"Error":"AccountBanned","ErrorDetails":{"why":["Indefinite",7]}})", BackendError::AccountBanned,
         "AccountBanned"},
        {"400 No", R"({"Error":"InvalidParams","ErrorMessage":7,"ErrorDetails":[]})", BackendError::Unknown,
         "InvalidParams"},
        {"400 No", R"({"Error":"None"})", BackendError::Unknown, "None"},
        {"404 No", "{}", BackendError::Unknown, "Unknown"},
    };
    for (const auto& one : cases)
    {
        There.Refusals["Ask"] = {one.Status, one.Body};
        Call("Ask");
        EXPECT_EQ(Answer->Error, one.Error) << one.Body;
        EXPECT_EQ(Answer->ErrorName, one.Name) << one.Body;
        EXPECT_TRUE(Answer->Result.Is(Node::Kind::Record));
    }
    EXPECT_EQ(App.Errors, std::vector<std::string>());
}

TEST_F(BackendTest, IsWhereTheSettingsSay)
{
    App.Preferences.Set("online.backend", "none");
    Call("Ask");
    EXPECT_EQ(Answer->Error, BackendError::ConnectionError);
    EXPECT_TRUE(There.Calls.empty());

    const std::string name = Backend::PlayerName();
    EXPECT_FALSE(name.empty());
    EXPECT_EQ(Backend::PlayerName(), name);
    App.Preferences.Set("online.name", " A\nda\u00E9 ");
    EXPECT_EQ(Backend::PlayerName(), "Ada\u00E9");
    App.Preferences.Set("online.name", std::string(100, 'x'));
    EXPECT_EQ(Backend::PlayerName(), std::string(24, 'x'));

    AppSettings given;
    given.Saves = App.Settings.Saves;
    given.Arguments = {{"backend", "https://games.example/"}, {"name", "Bo"}};
    {
        tarnwick::App other(given);
        tarnwick::App::Entered here(other);
        EXPECT_EQ(Backend::Address(), "https://games.example");
        EXPECT_EQ(Backend::PlayerName(), "Bo");
    }
    given.Arguments.clear();
    tarnwick::App next(given);
    tarnwick::App::Entered here(next);
    EXPECT_EQ(Backend::Address(), "https://games.example") << "kept";
}

} // namespace tarnwick
