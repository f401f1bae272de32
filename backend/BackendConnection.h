#pragma once
#include <atomic>
#include <chrono>
#include <httplib.h>
#include <map>
#include <mutex>

namespace tarnwick
{

/// Counts, for each address, the connections that the backend is waiting for.
class WaitingConnections
{
public:
    /// The limit for one address.
    std::atomic<int> Most = 0;
    /// Set it to end all waits.
    std::atomic<bool> IsOver = false;

    /// Returns false if the address has too many. Otherwise, call Remove later.
    bool Add(const std::string& address);
    void Remove(const std::string& address);

private:
    std::mutex _lock;
    std::map<std::string, int> _counts;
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
    bool is_writable() const override { return true; }
    ssize_t read(char* bytes, size_t size) override;
    ssize_t write(const char* bytes, size_t size) override;
    void get_remote_ip_and_port(std::string& address, int& port) const override;
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return _socket; }

private:
    using Clock = std::chrono::steady_clock;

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
    Clock::time_point _deadline;
    bool _answers = false;
    /// Data that has been received. The part from _read on has not been passed to the library yet.
    std::string _head;
    size_t _read = 0, _received = 0;
};

} // namespace tarnwick
