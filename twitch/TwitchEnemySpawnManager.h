#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/util/PooledTemplate.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// Spawns the robots that viewers ask for.
class TwitchEnemySpawnManager : public Singleton<TwitchEnemySpawnManager>
{
public:
    /// Of EnemyNameTag; robots of other players get theirs from it, too.
    PooledTemplate TwitchEnemyNameTagPool;

    static void Describe(TypeOf<TwitchEnemySpawnManager>& type)
    {
        type.Field("TwitchEnemyNameTagPool", &TwitchEnemySpawnManager::TwitchEnemyNameTagPool);
    }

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
