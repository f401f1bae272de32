#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// Where the robots of players are built in a match, in view of all.
class MultiplayerSpawnPoint : public Component
{
public:
    void PlayConstructionSequenceForPlayer(FirstPersonMover& /*player*/) { NotYet(); }
};

} // namespace tarnwick
