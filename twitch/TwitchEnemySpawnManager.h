#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/util/PooledTemplate.h"
#include "engine/describe/TypeOf.h"
#include "twitch/TwitchSpawnRequestData.h"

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
    bool IsListening() const
    {
        NotYet();
        return false;
    }
    /// At the end of the queue, whatever it costs.
    void EnqueueEnemy(TwitchSpawnRequest /*request*/) { NotYet(); }
    /// At once; null when it cannot be.
    Character* SpawnEnemy(const TwitchSpawnRequest& /*request*/, const Vector3& /*position*/)
    {
        NotYet();
        return nullptr;
    }
    void OnSpawnedEnemyFromAudience() { NotYet(); }
    /// What viewers have placed in the extension puts them further to the front.
    void UpdateBitsAndQueuePositions() { NotYet(); }
    /// For those of his robots that are on their way.
    void TrySetEmoteForLaterSpawn(const std::string& /*userName*/, const ChatEmote& /*emote*/) { NotYet(); }
    /// Some of this round are still to come.
    bool IsWaitingToSpawnEnemies() const
    {
        NotYet();
        return false;
    }
    void OnLevelSkippedByPlayer() { NotYet(); }
};

} // namespace tarnwick
