#include "backend/BackendConnection.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <fcntl.h>
#include <openssl/err.h>
#include <poll.h>
#include <utility>

namespace tarnwick
{

namespace
{
constexpr auto timeForQuestion = std::chrono::seconds(10), timeForAnswer = std::chrono::seconds(60);
/// Levels are large, and lines can be slow: 50 KB a second are enough.
constexpr auto furtherTimePerByte = std::chrono::microseconds(20);
constexpr size_t longestHead = 16 * 1024, longestQuestion = 640 * 1024;

/// Returns the last address in the last such line, or an empty text. A web server adds its client's address there,
/// after whatever the client itself has written. The HTTP library does not keep the order of lines with the same name.
std::string forwardedFor(std::string_view head)
{
    std::string last;
    for (const std::string& line : Split(head.substr(0, head.find("\r\n\r\n")), '\n'))
        if (const size_t colon = line.find(':'); EqualIgnoringCase(line.substr(0, colon), "X-Forwarded-For"))
            last = line.substr(colon + 1);
    return Trim(last.substr(last.rfind(',') + 1)).substr(0, 50);
}
} // namespace

// --- Waiting connections ---

void WaitingConnections::Enter(size_t threads)
{
    const std::lock_guard lock(_lock);
    _threads = threads;
    ++_connections;
    makeRoom();
}

void WaitingConnections::Leave()
{
    const std::lock_guard lock(_lock);
    --_connections;
}

void WaitingConnections::makeRoom()
{
    if (_connections <= _threads || _sockets.empty())
        return;
    const auto countAndAge = [](const auto& each)
    { return std::pair(each.second.size(), -each.second.begin()->first.time_since_epoch()); };
    closeOldest(std::ranges::max_element(_sockets, {}, countAndAge));
}

void WaitingConnections::closeOldest(Sockets::iterator ofAddress)
{
    shutdown(ofAddress->second.begin()->second, SHUT_RDWR);
    ofAddress->second.erase(ofAddress->second.begin());
    if (ofAddress->second.empty())
        _sockets.erase(ofAddress);
}

bool WaitingConnections::Add(const std::string& address, Clock::time_point since, int socket)
{
    const std::lock_guard lock(_lock);
    const auto sockets = _sockets.try_emplace(address).first;
    sockets->second.emplace(since, socket);
    if (std::ssize(sockets->second) > Most)
        closeOldest(sockets);
    makeRoom();
    return !_isOver;
}

void WaitingConnections::Remove(const std::string& address, Clock::time_point since, int socket)
{
    const std::lock_guard lock(_lock);
    const auto sockets = _sockets.find(address);
    if (sockets != _sockets.end() && sockets->second.erase({since, socket}) > 0 && sockets->second.empty())
        _sockets.erase(sockets);
}

void WaitingConnections::End()
{
    const std::lock_guard lock(_lock);
    _isOver = true;
    while (!_sockets.empty())
        closeOldest(_sockets.begin());
}

// --- One connection ---

BackendConnection::BackendConnection(socket_t socket, SSL* tls, WaitingConnections& waiting)
    : _socket(socket), _tls(tls), _waiting(waiting), _deadline(Clock::now() + timeForQuestion)
{
    fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
    if (tls)
        SSL_set_fd(tls, socket);
    sockaddr_storage address{};
    socklen_t size = sizeof address;
    char host[NI_MAXHOST] = "", port[NI_MAXSERV] = "";
    if (getpeername(socket, reinterpret_cast<sockaddr*>(&address), &size) == 0 &&
        getnameinfo(reinterpret_cast<sockaddr*>(&address), size, host, sizeof host, port, sizeof port,
                    NI_NUMERICHOST | NI_NUMERICSERV) == 0)
        _address = host, _port = std::atoi(port);
}

BackendConnection::~BackendConnection()
{
    if (_tls)
    {
        if (SSL_is_init_finished(_tls))
            SSL_shutdown(_tls);
        SSL_free(_tls);
    }
    shutdown(_socket, SHUT_WR);
    dropRest();
    close(_socket);
}

/// If a socket is closed while it contains unread data, a client that is still sending loses the response.
void BackendConnection::dropRest()
{
    _deadline = std::min(_deadline, Clock::now() + std::chrono::seconds(1));
    char bytes[4096];
    bool isSending = _answers && recv(_socket, bytes, sizeof bytes, 0) > 0;
    while (isSending && Clock::now() < _deadline)
    {
        const ssize_t count = recv(_socket, bytes, sizeof bytes, 0);
        isSending = count > 0 || (count < 0 && errno == EAGAIN && wait(POLLIN));
    }
}

bool BackendConnection::wait(short event)
{
    pollfd one{_socket, event, 0};
    if (poll(&one, 1, 0) > 0)
        return true;
    int ready = 0;
    if (_waiting.Add(_address, _since, _socket))
        do
        {
            const auto left = std::chrono::ceil<std::chrono::milliseconds>(_deadline - Clock::now()).count();
            ready = poll(&one, 1, static_cast<int>(std::max<int64_t>(left, 0)));
        } while (ready < 0 && errno == EINTR);
    _waiting.Remove(_address, _since, _socket);
    return ready > 0;
}

bool BackendConnection::waitForTls(int result)
{
    switch (SSL_get_error(_tls, result))
    {
    case SSL_ERROR_WANT_READ:
        return wait(POLLIN);
    case SSL_ERROR_WANT_WRITE:
        return wait(POLLOUT);
    default:
        return false;
    }
}

ssize_t BackendConnection::receive(char* bytes, size_t size)
{
    // The deadline also ends requests that never pause.
    while (Clock::now() < _deadline)
    {
        ERR_clear_error();
        const ssize_t count = _tls ? SSL_read(_tls, bytes, static_cast<int>(size)) : recv(_socket, bytes, size, 0);
        if (count > 0)
        {
            _received += static_cast<size_t>(count);
            return _received > longestQuestion ? -1 : count;
        }
        const bool mayCome = _tls ? waitForTls(static_cast<int>(count)) : count < 0 && errno == EAGAIN && wait(POLLIN);
        if (!mayCome)
            return count;
    }
    return -1;
}

bool BackendConnection::TakeHead()
{
    for (int result = 0; _tls && (ERR_clear_error(), result = SSL_accept(_tls)) != 1;)
        if (!waitForTls(result))
            return false;
    char bytes[4096];
    while (_head.size() <= longestHead)
    {
        const ssize_t count = receive(bytes, sizeof bytes);
        if (count <= 0)
            return false;
        const size_t from = _head.size() < 3 ? 0 : _head.size() - 3;
        _head.append(bytes, static_cast<size_t>(count));
        if (const size_t end = _head.find("\r\n\r\n", from); end != std::string::npos)
            return end <= longestHead;
    }
    return false;
}

ssize_t BackendConnection::read(char* bytes, size_t size)
{
    if (_read == _head.size())
        return receive(bytes, size);
    const size_t count = _head.copy(bytes, size, _read);
    _read += count;
    return static_cast<ssize_t>(count);
}

ssize_t BackendConnection::write(const char* bytes, size_t size)
{
    if (!std::exchange(_answers, true))
        _deadline = Clock::now() + timeForAnswer;
    while (size > 0 && Clock::now() < _deadline)
    {
        ERR_clear_error();
        const ssize_t count =
            _tls ? SSL_write(_tls, bytes, static_cast<int>(size)) : send(_socket, bytes, size, MSG_NOSIGNAL);
        if (count > 0)
        {
            _deadline += count * furtherTimePerByte;
            return count;
        }
        if (!(_tls ? waitForTls(static_cast<int>(count)) : count < 0 && errno == EAGAIN && wait(POLLOUT)))
            break;
    }
    return size == 0 ? 0 : -1;
}

void BackendConnection::get_remote_ip_and_port(std::string& address, int& port) const
{
    const std::string forwarded = _address == "127.0.0.1" ? forwardedFor(_head) : "";
    address = forwarded.empty() ? _address : forwarded;
    port = _port;
}

} // namespace tarnwick
