#pragma once
#include <atomic>
#include <chrono>
#include <httplib.h>
#include <map>
#include <mutex>
#include <set>

namespace tarnwick
{

/// The connections that the backend is waiting for. Each of them occupies a thread, so some of them must give way if
/// there are too many. Clients who never finish their requests can then not keep others out.
class WaitingConnections
{
public:
    using Clock = std::chrono::steady_clock;

    /// The limit for one address. If it has more, the oldest one is closed.
    std::atomic<int> Most = 0;

    /// Call it for each new connection, and Leave once it has been served. If there are more than `threads`
    /// connections, the oldest one of the address that has most of them is closed.
    void Enter(size_t threads);
    void Leave();

    /// Call it before waiting for a socket, and Remove after that. Returns false if the backend is ending. Closing a
    /// connection only shuts down its socket, which also ends the wait.
    bool Add(const std::string& address, Clock::time_point since, int socket);
    void Remove(const std::string& address, Clock::time_point since, int socket);
    /// Closes all connections.
    void End();

private:
    /// For each address, when its connections began, and their sockets.
    using Sockets = std::map<std::string, std::set<std::pair<Clock::time_point, int>>>;

    void makeRoom();
    void closeOldest(Sockets::iterator ofAddress);

    std::mutex _lock;
    Sockets _sockets;
    size_t _connections = 0, _threads = 0;
    bool _isOver = false;
};

/// One HTTP request and its response over a socket, with or without TLS. The HTTP library accepts lines and headers of
/// any length, at any speed. So this class first reads the complete header, with limits on size and time, and then
/// passes it to the library.
class BackendConnection : public httplib::Stream
{
public:
    /// Takes ownership of the socket and of `tls`, which is null without TLS.
    BackendConnection(socket_t socket, SSL* tls, WaitingConnections& waiting);
    ~BackendConnection() override;

    /// Returns false if no valid header arrives.
    bool TakeHead();

    bool is_readable() const override { return true; }
    // The library's version decides which of these it calls, so they cannot be marked as `override`.
    bool is_writable() const { return true; }
    bool wait_readable() const { return true; }
    bool wait_writable() const { return true; }
    time_t duration() const { return 0; }
    ssize_t read(char* bytes, size_t size) override;
    ssize_t write(const char* bytes, size_t size) override;
    void get_remote_ip_and_port(std::string& address, int& port) const override;
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return _socket; }

private:
    using Clock = WaitingConnections::Clock;

    bool wait(short event);
    /// Takes the result of a call of the TLS library. Returns true if the call must be repeated.
    bool waitForTls(int result);
    ssize_t receive(char* bytes, size_t size);
    void dropRest();

    const socket_t _socket;
    SSL* const _tls;
    WaitingConnections& _waiting;
    std::string _address;
    int _port = 0;
    const Clock::time_point _since = Clock::now();
    Clock::time_point _deadline;
    bool _answers = false;
    /// Data that has been received. The part from _read on has not been passed to the library yet.
    std::string _head;
    size_t _read = 0, _received = 0;
};

} // namespace tarnwick
