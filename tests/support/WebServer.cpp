#include "tests/support/WebServer.h"
#include <arpa/inet.h>
#include <stdexcept>
#include <unistd.h>

namespace tarnwick
{

WebServer::WebServer() : _socket(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(_socket, any, size) || listen(_socket, 64) || getsockname(_socket, any, &size))
        throw std::runtime_error("no port is free");
    Address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
}

WebServer::~WebServer()
{
    for (const Asker& asker : _askers)
        close(asker.Socket);
    close(_socket);
}

std::string WebServer::Says(const std::string& body, const std::string& status)
{
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
           "\r\n\r\n" + body;
}

void WebServer::Serve()
{
    for (int one; (one = accept4(_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;)
        _askers.push_back({one, {}});
    for (size_t i = 0; i < _askers.size();)
        if (hear(_askers[i]))
            ++i;
        else
        {
            close(_askers[i].Socket);
            _askers.erase(_askers.begin() + static_cast<ptrdiff_t>(i));
        }
}

bool WebServer::hear(Asker& asker)
{
    char bytes[65536];
    ssize_t count;
    while ((count = recv(asker.Socket, bytes, sizeof bytes, 0)) > 0)
        asker.Text.append(bytes, static_cast<size_t>(count));
    if (count == 0)
        return false; // the client has disconnected
    const size_t headEnds = asker.Text.find("\r\n\r\n"), length = asker.Text.find("Content-Length: ");
    if (asker.WasHeard || headEnds == std::string::npos)
        return true;
    const size_t size = length < headEnds ? std::stoul(asker.Text.substr(length + 16)) : 0;
    if (asker.Text.size() < headEnds + 4 + size)
        return true;
    asker.WasHeard = true;
    Request& request = Requests.emplace_back();
    request.Head = asker.Text.substr(0, headEnds);
    request.Body = asker.Text.substr(headEnds + 4);
    const size_t path = request.Head.find(' ') + 1;
    request.Path = request.Head.substr(path, request.Head.find(' ', path) - path);
    const std::optional<std::string> answer = Answer ? Answer(Request(request)) : std::nullopt;
    if (!answer)
        return true;
    for (size_t sent = 0; sent < answer->size();) // the client reads on a thread of its own
    {
        const ssize_t some = send(asker.Socket, answer->data() + sent, answer->size() - sent, MSG_NOSIGNAL);
        if (some > 0)
            sent += static_cast<size_t>(some);
        else if (errno != EAGAIN)
            break;
    }
    return false;
}

} // namespace tarnwick
