#pragma once
#include "engine/session/Link.h"
#include "engine/session/Share.h"
#include "engine/session/Token.h"
#include "engine/world/Ref.h"

namespace tarnwick
{

/// Another peer, as seen from this one. The object stays until the session ends, even if the peer disconnects.
class Connection : public Living
{
public:
    Connection();
    ~Connection() override;

    /// On a server: the peers that have joined are numbered from 1.
    uint32_t Number() const { return _number; }
    /// The round-trip time in milliseconds.
    int Ping() const { return _ping; }
    bool HasDisconnected() const { return _gone; }
    /// The token that the peer sent with its request to join, or null.
    std::shared_ptr<const Token> JoinToken() const { return _token; }

private:
    friend class Session;
    friend class Replication;

    uint32_t _number = 0;
    int _peer = 0; // its number in the transport
    int _ping = 0;
    bool _asks = false; // on a server: it has asked to join and has no answer yet
    bool _joined = false;
    bool _gone = false;
    std::shared_ptr<const Token> _token;
    Link _link;
    std::unique_ptr<class Replication> _replication; // exists from joining to disconnecting
    size_t _saidBefore = 0;                          // bytes received before it joined
    Share _share;                                    // on a server
    int _complaints = 0;
};

} // namespace tarnwick
