#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Spawns the robots that viewers ask for.
class TwitchEnemySpawnManager : public Singleton<TwitchEnemySpawnManager>
{
public:
    void Initialize() { NotYet(); }
    /// Some of this round are still to come.
    bool IsWaitingToSpawnEnemies() const
    {
        NotYet();
        return false;
    }
    void OnLevelSkippedByPlayer() { NotYet(); }
};

} // namespace tarnwick
