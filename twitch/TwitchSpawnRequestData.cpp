#include "twitch/TwitchSpawnRequestData.h"
#include "robot/character/Character.h"
#include "twitch/ExtensionRecords.h"

namespace tarnwick
{

ExtensionQueuedEnemy TwitchSpawnRequestData::ExtensionEnemyFromSpawnData() const
{
    ExtensionQueuedEnemy enemy{.username = UserName,
                               .bitsPlaced = BitsSpent,
                               .enemyType = EnemyTemplate->SpawnID,
                               .isAlly = IsAlliedWithPlayer,
                               .hasArmor = IsArmored};
    if (RiderTemplate)
        enemy.rider = RiderTemplate->SpawnID;
    return enemy;
}

} // namespace tarnwick
