#pragma once
#include "engine/session/Session.h"

namespace tarnwick
{

/// What this peer is in a fight: who decides a block, and who has to be told.
enum class PeerRole
{
    /// In single player, and where there is no session.
    Alone,
    /// Of a game with other players.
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
