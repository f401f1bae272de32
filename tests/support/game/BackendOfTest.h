#pragma once
#include "engine/describe/Node.h"
#include "engine/world/App.h"
#include "tests/support/WebServer.h"
#include <map>

namespace tarnwick
{

/// A backend that returns what a test tells it to. It serves the App that is current when it is created.
class BackendOfTest
{
public:
    BackendOfTest();

    /// Answers everything that the game requests when somebody logs in. The player is "me", and new.
    void LetIn();

    /// Results by operation, as JSON. Requests for any other operation are left waiting.
    std::map<std::string, std::string> Answers;
    /// Errors by operation: a status such as "403 Forbidden", and a body such as {"Error": …}. They take precedence.
    std::map<std::string, std::pair<std::string, std::string>> Refusals;
    /// Hosted files by path, such as "/Levels/Pit".
    std::map<std::string, std::string> Files;
    /// All requests so far: the operation and its fields.
    std::vector<std::pair<std::string, Node>> Calls;
    WebServer Server;

    int CountOf(std::string_view operation) const;
    /// Returns the fields of the last call of that operation, as JSON without spaces. Empty if there was none.
    std::string LastOf(std::string_view operation) const;
    /// Runs frames and serves requests until the condition is true. Returns false if that takes longer than a real
    /// minute.
    bool ServeUntil(App& app, const std::function<bool()>& condition);
    /// Runs this many frames, and gives requests in progress time to arrive.
    void ServeFrames(App& app, int count);
};

} // namespace tarnwick
