#include "twitch/TwitchSpawnRequestData.h"
#include "robot/character/Character.h"
#include "twitch/ExtensionRecords.h"

namespace tarnwick
{

void TwitchWaitingRobot::Describe(TypeOf<TwitchWaitingRobot>& type)
{
    using T = TwitchWaitingRobot;
    type.Field("UserName", &T::UserName);
    type.Field("Enemy", &T::Enemy);
    type.Field("Rider", &T::Rider);
    type.Field("IsAlliedWithPlayer", &T::IsAlliedWithPlayer);
    type.Field("IsArmored", &T::IsArmored);
    type.Field("IsCheerBot", &T::IsCheerBot);
    type.Field("BitsSpent", &T::BitsSpent);
}

TwitchWaitingRobot TwitchSpawnRequestData::ForSave() const
{
    return {.UserName = UserName,
            .Enemy = EnemyTemplate->CharacterType,
            .Rider = RiderTemplate ? RiderTemplate->CharacterType : EnemyType::None,
            .IsAlliedWithPlayer = IsAlliedWithPlayer,
            .IsArmored = IsArmored,
            .IsCheerBot = IsCheerBot,
            .BitsSpent = BitsSpent};
}

std::shared_ptr<TwitchSpawnRequestData> TwitchSpawnRequestData::ForAnotherFight() const
{
    auto again = std::make_shared<TwitchSpawnRequestData>(*this);
    again->HasArrived = again->_hasBeenSpawned = false;
    again->RobotsAlive = 0;
    return again;
}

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
