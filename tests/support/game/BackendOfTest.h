#pragma once
#include "engine/describe/Node.h"
#include "engine/world/App.h"
#include "tests/support/WebServer.h"
#include <map>

namespace tarnwick
{

/// A backend that says what a test tells it to. The App that is current when it is made plays there.
class BackendOfTest
{
public:
    BackendOfTest();

    /// Answers all that the game asks when somebody logs in: he is "me", and new.
    void LetIn();

    /// What it answers to an operation: a result, as JSON. What it has no answer for keeps the asker waiting.
    std::map<std::string, std::string> Answers;
    /// Instead: "403 Forbidden" and {"Error": …}.
    std::map<std::string, std::pair<std::string, std::string>> Refusals;
    /// What it hosts, by path: "/Levels/Pit".
    std::map<std::string, std::string> Files;
    /// All that it was asked for, by operation, with its fields.
    std::vector<std::pair<std::string, Node>> Calls;
    WebServer Server;

    int CountOf(std::string_view operation) const;
    /// The fields of the latest such call, as JSON without blanks; empty for none.
    std::string LastOf(std::string_view operation) const;
    /// Runs frames, and serves, until it is true; false when that takes longer than ten real seconds.
    bool ServeUntil(App& app, const std::function<bool()>& condition);
    /// So many frames; what is under way has time to arrive.
    void ServeFrames(App& app, int count);
};

} // namespace tarnwick
