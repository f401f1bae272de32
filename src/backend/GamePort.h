#pragma once
#include <memory>
#include <string>

namespace tarnwick
{

/// Reserves a UDP port of this machine for a game server. The server needs some seconds before it listens there. Until
/// then, this object stops other backends from using the same port.
class GamePort
{
public:
    /// Returns null if another backend has reserved the port, or if a program is listening there.
    static std::shared_ptr<const GamePort> TryHold(int port);
    ~GamePort();

    /// Returns the address at which a game server must listen if players reach it at `host`. It answers from there. A
    /// machine with several addresses may otherwise answer from another one, and players ignore that. "0.0.0.0" if the
    /// host is not an address of this machine, for example because a router forwards everything.
    static std::string HostToListenAt(const std::string& host);

private:
    explicit GamePort(int claim) : _claim(claim) {}
    GamePort(const GamePort&) = delete;

    const int _claim;
};

} // namespace tarnwick
