#pragma once
#include "net/schema/EntityEventListener.h"
#include "net/schema/PlayerStates.h"

namespace tarnwick
{

/// What all peers know of one player.
class MultiplayerPlayerInfoState : public EntityEventListener<PlayerInfoState>
{
};

} // namespace tarnwick
