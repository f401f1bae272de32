#pragma once
#include <arpa/inet.h>
#include <stdexcept>
#include <string>
#include <unistd.h>
#include <utility>

namespace tarnwick
{

/// A web server on this machine whose responses the test sends itself.
class WebServerByHand
{
public:
    WebServerByHand()
    {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* any = reinterpret_cast<sockaddr*>(&address);
        if (bind(_socket, any, size) || listen(_socket, 1) || getsockname(_socket, any, &size))
            throw std::runtime_error("no port is free");
        Address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    }
    ~WebServerByHand()
    {
        close(_asker);
        close(_socket);
    }

    /// Sends a part of a response. Waits for the request first.
    void Say(const std::string& text)
    {
        while (_asker < 0)
            _asker = accept(_socket, nullptr, nullptr);
        send(_asker, text.data(), text.size(), MSG_NOSIGNAL);
    }
    /// Does nothing if the request has not arrived yet.
    void Answer(const std::string& status, const std::string& body)
    {
        if (_asker < 0)
            _asker = accept(_socket, nullptr, nullptr);
        char bytes[1024];
        const ssize_t count = recv(_asker, bytes, sizeof bytes, MSG_DONTWAIT);
        if (count <= 0)
            return;
        Request.assign(bytes, static_cast<size_t>(count));
        const std::string answer = "HTTP/1.0 " + status + "\r\n\r\n" + body;
        send(_asker, answer.data(), answer.size(), MSG_NOSIGNAL);
        close(std::exchange(_asker, -1));
    }

    std::string Address, Request;

private:
    const int _socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    int _asker = -1;
};

} // namespace tarnwick
