/*
 * Points the game at a web server of its own and answers from tables that a test fills. GET
 * requests look for a hosted file; others are taken as operations, recorded, and then refused,
 * answered or left waiting. The helpers at the end run frames and the server in turn, so that both
 * sides get on.
 */
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/Await.h"
#include <chrono>
#include <thread>

namespace tarnwick
{

BackendOfTest::BackendOfTest()
{
    App::Current().Preferences.Set("online.backend", Server.Address);
    Server.Answer = [this](const WebServer::Request& request) -> std::optional<std::string>
    {
        if (request.Head.starts_with("GET "))
        {
            const auto file = Files.find(request.Path);
            return file == Files.end() ? WebServer::Says("", "404 Not Found") : WebServer::Says(file->second);
        }
        // Drops the leading slash: "/GetUserData" becomes "GetUserData".
        const std::string operation = request.Path.substr(1);
        // Answered without being recorded, unless the test refuses it.
        if (operation == "GetLoginChallenge" && !Refusals.contains(operation))
            return WebServer::Says(R"({"Challenge":")" + std::string(64, '7') + "\"}");
        // Recorded before the outcome is chosen, so refused and waiting requests count too.
        Calls.emplace_back(operation, ParseJson(request.Body));
        if (const auto refusal = Refusals.find(operation); refusal != Refusals.end())
            return WebServer::Says(refusal->second.second, refusal->second.first);
        const auto answer = Answers.find(operation);
        return answer == Answers.end() ? std::nullopt : std::optional(WebServer::Says(answer->second));
    };
}

void BackendOfTest::LetIn()
{
    Answers["LoginWithSteam"] = R"({"PlayFabId":"me","SessionTicket":"t"})";
    Answers["WritePlayerEvent"] = "{}";
    Answers["GetUserData"] = Answers["GetUserReadOnlyData"] = R"({"Data":{}})";
    Answers["GetTitleData"] = R"({"Data":{"LBSIncludeStandardLevels":"true"}})";
    Answers["GetPlayerStatistics"] = R"({"Statistics":[]})";
}

int BackendOfTest::CountOf(std::string_view operation) const
{
    return static_cast<int>(std::ranges::count(Calls, operation, &std::pair<std::string, Node>::first));
}

std::string BackendOfTest::LastOf(std::string_view operation) const
{
    // Searches from the end. The test comes before the decrement takes effect, so the unsigned
    // index never wraps inside the loop.
    for (size_t i = Calls.size(); i-- > 0;)
        if (Calls[i].first == operation)
            return WriteJson(Calls[i].second);
    return {};
}

bool BackendOfTest::ServeUntil(App& app, const std::function<bool()>& condition)
{
    return Await(condition, [&] { Server.Serve(), app.Frame(1.0 / 60); });
}

void BackendOfTest::ServeFrames(App& app, int count)
{
    for (int i = 0; i < count; ++i)
    {
        app.Frame(1.0 / 60);
        Server.Serve();
        // Frames take no real time by themselves, but connections do: 60 frames wait at least 30
        // milliseconds.
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
}

} // namespace tarnwick
