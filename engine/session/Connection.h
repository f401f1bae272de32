#pragma once
#include "engine/session/Link.h"
#include "engine/session/Token.h"
#include "engine/world/Ref.h"

namespace tarnwick
{

/// Another peer, seen from this one. It stays until the session ends, also when the peer has gone.
class Connection : public Living
{
public:
    Connection();
    ~Connection() override;

    /// On a server: counts those who joined, from 1.
    uint32_t Number() const { return _number; }
    /// The time to the peer and back, in milliseconds.
    int Ping() const { return _ping; }
    bool HasDisconnected() const { return _gone; }
    /// What it brought along when it asked to join; null without a token.
    std::shared_ptr<const Token> JoinToken() const { return _token; }

private:
    friend class Session;
    friend class Replication;

    uint32_t _number = 0;
    int _peer = 0; // as its transport counts
    int _ping = 0;
    bool _asks = false; // on a server: whether it may join
    bool _joined = false;
    bool _gone = false;
    std::shared_ptr<const Token> _token;
    Link _link;
    std::unique_ptr<class Replication> _replication; // from when it has joined until it has gone
    size_t _saidBefore = 0;                          // bytes, before it joined
    size_t _passedOn = 0;                            // bytes of its events for the others; forgotten little by little
    int _complaints = 0;
};

} // namespace tarnwick
