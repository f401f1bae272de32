#pragma once
#include <memory>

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

private:
    explicit GamePort(int claim) : _claim(claim) {}
    GamePort(const GamePort&) = delete;

    const int _claim;
};

} // namespace tarnwick
