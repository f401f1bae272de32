#pragma once
#include "engine/session/Session.h"

namespace tarnwick
{

/// The role of this peer in a fight. It determines who decides about a block, and who must be notified.
enum class PeerRole
{
    /// Single player, or no session.
    Alone,
    /// The server of a game with other players.
    Server,
    Client
};

inline PeerRole CurrentPeerRole()
{
    const Session* session = App::Current().Find<Session>();
    if (!session || !session->IsRunning() || session->IsSinglePlayer())
        return PeerRole::Alone;
    return session->IsServer() ? PeerRole::Server : PeerRole::Client;
}

} // namespace tarnwick
