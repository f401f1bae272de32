#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace tarnwick
{

/// A web server on this machine that says what a test tells it to, or nothing. It works only while it is asked to.
class WebServer
{
public:
    struct Request
    {
        /// "POST /Login HTTP/1.1" and all headers.
        std::string Head;
        std::string Path, Body;
    };

    WebServer();
    ~WebServer();
    WebServer(const WebServer&) = delete;

    /// "http://127.0.0.1:PORT".
    std::string Address;
    /// All that have come, answered or not.
    std::vector<Request> Requests;
    /// Everything that goes back; none keeps the asker waiting.
    std::function<std::optional<std::string>(const Request&)> Answer;

    /// Takes what has come since, and answers it.
    void Serve();
    static std::string Says(const std::string& body, const std::string& status = "200 OK");

private:
    struct Asker
    {
        int Socket;
        std::string Text;
        bool WasHeard = false;
    };
    /// False when he is done with.
    bool hear(Asker& asker);

    const int _socket;
    std::vector<Asker> _askers;
};

} // namespace tarnwick
