#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace tarnwick
{

/// A web server on this machine that returns what a test tells it to, or nothing. It only works while it is called.
class WebServer
{
public:
    struct Request
    {
        /// The request line, such as "POST /Login HTTP/1.1", and all headers.
        std::string Head;
        std::string Path, Body;
    };

    WebServer();
    ~WebServer();
    WebServer(const WebServer&) = delete;

    /// "http://127.0.0.1:PORT".
    std::string Address;
    /// All requests received, answered or not.
    std::vector<Request> Requests;
    /// Returns the complete response. If it returns null, the client is left waiting.
    std::function<std::optional<std::string>(const Request&)> Answer;

    /// Handles everything received since the last call.
    void Serve();
    static std::string Says(const std::string& body, const std::string& status = "200 OK");

private:
    struct Asker
    {
        int Socket;
        std::string Text;
        bool WasHeard = false;
    };
    /// Returns false when the connection can be closed.
    bool hear(Asker& asker);

    const int _socket;
    std::vector<Asker> _askers;
};

} // namespace tarnwick
