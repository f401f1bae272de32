#pragma once
#include "core/foundation/Unfinished.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/PlayerStates.h"

namespace tarnwick
{

class FirstPersonMover;

/// Where the robots of players are built in a match, in view of all.
class MultiplayerSpawnPoint : public EntityEventListener<MultiplayerSpawnSpoint>
{
public:
    /// Where a robot stands in it.
    Ref<Object> SpawnLocation;

    static const std::vector<MultiplayerSpawnPoint*>& multiplayerSpawnPoints()
    {
        static const std::vector<MultiplayerSpawnPoint*> none;
        NotYet();
        return none;
    }
    void SetCurrentlySpawningTeamIndex(int) { NotYet(); }
    bool IsCurrentlySpawningTeamIndex(int) const
    {
        NotYet();
        return false;
    }
    bool CanSpawnPlayerWithTeam(int) const
    {
        NotYet();
        return false;
    }
    void WaitThenDisableAntiSpawnCampSphere() { NotYet(); }
    void DisableSpawnCampSphereServer() { NotYet(); }
    void CloseScreenDueToDisconnectServer() { NotYet(); }
    void PlayConstructionSequenceForPlayer(FirstPersonMover& /*player*/) { NotYet(); }
};

} // namespace tarnwick
