#pragma once
#include <memory>

namespace tarnwick
{

/// A UDP port that a game server of this machine is to listen at. Until it does, which takes seconds, this keeps other
/// backends from giving theirs the same one.
class GamePort
{
public:
    /// None when another backend holds it, or somebody listens there.
    static std::shared_ptr<const GamePort> TryHold(int port);
    ~GamePort();

private:
    explicit GamePort(int claim) : _claim(claim) {}
    GamePort(const GamePort&) = delete;

    const int _claim;
};

} // namespace tarnwick
