#include "twitch/ExtensionRecords.h"

namespace tarnwick
{

void EventResponse::Describe(TypeOf<EventResponse>& type)
{
    using T = EventResponse;
    type.Field("path", &T::path);
    type.Field("data", &T::data);
}

void ExtensionChanges::Describe(TypeOf<ExtensionChanges>& type)
{
    using T = ExtensionChanges;
    type.Field("last", &T::last);
    type.Field("changes", &T::changes);
}

void ExtensionTwitchRequest::Describe(TypeOf<ExtensionTwitchRequest>& type)
{
    using T = ExtensionTwitchRequest;
    type.Field("messageType", &T::messageType);
    type.Field("username", &T::username);
    type.Field("time", &T::time);
}

void SpawnEnemyExtensionTwitchRequest::Describe(TypeOf<SpawnEnemyExtensionTwitchRequest>& type)
{
    using T = SpawnEnemyExtensionTwitchRequest;
    type.Base<ExtensionTwitchRequest>();
    type.Field("enemyType", &T::enemyType);
    type.Field("isAlly", &T::isAlly);
    type.Field("rider", &T::rider);
    type.Field("hasArmor", &T::hasArmor);
}

void GameOverBetExtensionTwitchRequest::Describe(TypeOf<GameOverBetExtensionTwitchRequest>& type)
{
    using T = GameOverBetExtensionTwitchRequest;
    type.Base<ExtensionTwitchRequest>();
    type.Field("betAmount", &T::betAmount);
    type.Field("tier", &T::tier);
}

void KillerBetExtensionTwitchRequest::Describe(TypeOf<KillerBetExtensionTwitchRequest>& type)
{
    using T = KillerBetExtensionTwitchRequest;
    type.Base<ExtensionTwitchRequest>();
    type.Field("betAmount", &T::betAmount);
    type.Field("enemyType", &T::enemyType);
}

void RegisterTwitchUsernameResponse::Describe(TypeOf<RegisterTwitchUsernameResponse>& type)
{
    using T = RegisterTwitchUsernameResponse;
    type.Field("success", &T::success);
    type.Field("twitchID", &T::twitchID);
    type.Field("twitchUsername", &T::twitchUsername);
}

void ExtensionQueuedEnemy::Describe(TypeOf<ExtensionQueuedEnemy>& type)
{
    using T = ExtensionQueuedEnemy;
    type.Field("username", &T::username);
    type.Field("bitsPlaced", &T::bitsPlaced);
    type.Field("enemyType", &T::enemyType);
    type.Field("isAlly", &T::isAlly);
    type.Field("rider", &T::rider);
    type.Field("hasArmor", &T::hasArmor);
}

void PlayerSpawnMetaData::Describe(TypeOf<PlayerSpawnMetaData>& type)
{
    using T = PlayerSpawnMetaData;
    type.Field("queuePosition", &T::queuePosition);
    type.Field("enemySpawnInfo", &T::enemySpawnInfo);
}

void ExtensionSpawnQueuePreview::Describe(TypeOf<ExtensionSpawnQueuePreview>& type)
{
    using T = ExtensionSpawnQueuePreview;
    type.Field("queuedEnemies", &T::queuedEnemies);
    type.Field("numEnemiesInQueue", &T::numEnemiesInQueue);
}

void ExtensionGameInfo::Describe(TypeOf<ExtensionGameInfo>& type)
{
    using T = ExtensionGameInfo;
    type.Field("useRules", &T::useRules);
    type.Field("gameIsConnectedAndStarted", &T::gameIsConnectedAndStarted);
    type.Field("currentAnonymousCoins", &T::currentAnonymousCoins);
    type.Field("startingCoins", &T::startingCoins);
    type.Field("resetAnonymousCoins", &T::resetAnonymousCoins);
    type.Field("resetAnonymousCoinsGuid", &T::resetAnonymousCoinsGuid);
    type.Field("currentLevelNum", &T::currentLevelNum);
    type.Field("currentTierName", &T::currentTierName);
    type.Field("currentWorkshopLevelName", &T::currentWorkshopLevelName);
    type.Field("numEnemiesSpawned", &T::numEnemiesSpawned);
    type.Field("maxEnemiesPerRound", &T::maxEnemiesPerRound);
    type.Field("clonesCreated", &T::clonesCreated);
    type.Field("maxSpawnsPerPlayer", &T::maxSpawnsPerPlayer);
    type.Field("spawnableEnemies", &T::spawnableEnemies);
    type.Field("eliteBitCosts", &T::eliteBitCosts);
    type.Field("spawnCoinCosts", &T::spawnCoinCosts);
    type.Field("spawnQueuePreview", &T::spawnQueuePreview);
}

} // namespace tarnwick
