#pragma once
#include <atomic>
#include <chrono>
#include <httplib.h>
#include <map>
#include <mutex>

namespace tarnwick
{

/// How many connections of each address keep us waiting right now.
class WaitingConnections
{
public:
    /// Of one address, at the same time.
    std::atomic<int> Most = 0;
    /// Ends all waits.
    std::atomic<bool> IsOver = false;

    /// False when it has too many. Else Remove must follow.
    bool Add(const std::string& address);
    void Remove(const std::string& address);

private:
    std::mutex _lock;
    std::map<std::string, int> _counts;
};

/// A question and its answer over a socket, in the clear or over TLS. The library that reads questions takes lines and
/// headers of any length, at any pace. It gets them from here, after their head has come whole, in time and in bounds.
class BackendConnection : public httplib::Stream
{
public:
    /// Owns the socket, and `tls`, which is null where there is none.
    BackendConnection(socket_t socket, SSL* tls, WaitingConnections& waiting);
    ~BackendConnection() override;

    /// False when no head comes that could be one of a question to us.
    bool TakeHead();

    bool is_readable() const override { return true; }
    bool is_writable() const override { return true; }
    ssize_t read(char* bytes, size_t size) override;
    ssize_t write(const char* bytes, size_t size) override;
    void get_remote_ip_and_port(std::string& address, int& port) const override;
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return _socket; }

private:
    using Clock = std::chrono::steady_clock;

    bool wait(short event);
    /// What a call of the TLS library has come to: whether to repeat it.
    bool waitForTls(int result);
    ssize_t receive(char* bytes, size_t size);
    void dropRest();

    const socket_t _socket;
    SSL* const _tls;
    WaitingConnections& _waiting;
    std::string _address;
    int _port = 0;
    Clock::time_point _deadline;
    bool _answers = false;
    /// What has come and was not read yet begins at _read.
    std::string _head;
    size_t _read = 0, _received = 0;
};

} // namespace tarnwick
