#pragma once
#include "engine/describe/Node.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

// What the game and the extension's backend say to each other, in their words.

/// One change, in either direction.
struct EventResponse
{
    /// What has changed there: "bits/alice".
    std::string path;
    /// Its new value.
    Node data;

    static void Describe(TypeOf<EventResponse>& type);
};

/// All that was to be said at that moment.
struct ExtensionChanges
{
    /// To ask on from there: whatever the backend likes.
    std::string last;
    std::vector<EventResponse> changes;

    static void Describe(TypeOf<ExtensionChanges>& type);
};

/// What a viewer wants. Which fields there are besides the first three hangs on its kind.
struct ExtensionTwitchRequest
{
    static constexpr std::string_view SpawnEnemy = "spawnEnemy", GameOverBet = "gameOverBet", KillerBet = "killerBet",
                                      Clone = "clone";

    std::string messageType, username;
    /// When he did.
    uint64_t time = 0;

    static void Describe(TypeOf<ExtensionTwitchRequest>& type);
};

/// Robots go by their spawn ids.
struct SpawnEnemyExtensionTwitchRequest : ExtensionTwitchRequest
{
    std::string enemyType;
    bool isAlly = false;
    std::optional<std::string> rider;
    bool hasArmor = false;

    static void Describe(TypeOf<SpawnEnemyExtensionTwitchRequest>& type);
};

struct GameOverBetExtensionTwitchRequest : ExtensionTwitchRequest
{
    int64_t betAmount = 0;
    std::string tier;

    static void Describe(TypeOf<GameOverBetExtensionTwitchRequest>& type);
};

struct KillerBetExtensionTwitchRequest : ExtensionTwitchRequest
{
    int64_t betAmount = 0;
    std::string enemyType;

    static void Describe(TypeOf<KillerBetExtensionTwitchRequest>& type);
};

/// Whether the backend speaks for that streamer.
struct RegisterTwitchUsernameResponse
{
    bool success = false;
    std::string twitchID, twitchUsername;

    static void Describe(TypeOf<RegisterTwitchUsernameResponse>& type);
};

// What viewers see.

struct ExtensionQueuedEnemy
{
    std::string username;
    int bitsPlaced = 0;
    std::string enemyType;
    bool isAlly = false;
    std::optional<std::string> rider;
    bool hasArmor = false;

    static void Describe(TypeOf<ExtensionQueuedEnemy>& type);
};

/// A viewer's place in the queue, from 1.
struct PlayerSpawnMetaData
{
    int queuePosition = 0;
    ExtensionQueuedEnemy enemySpawnInfo;

    static void Describe(TypeOf<PlayerSpawnMetaData>& type);
};

struct ExtensionSpawnQueuePreview
{
    /// Its first ones.
    std::vector<ExtensionQueuedEnemy> queuedEnemies;
    /// Of the whole queue.
    int numEnemiesInQueue = 0;

    static void Describe(TypeOf<ExtensionSpawnQueuePreview>& type);
};

struct ExtensionGameInfo
{
    bool useRules = true, gameIsConnectedAndStarted = false;
    /// Of viewers whom the game does not know by name.
    int currentAnonymousCoins = 0;
    int startingCoins = 0;
    /// What every viewer was given at once. Another id says that it has happened again.
    int resetAnonymousCoins = 0;
    std::string resetAnonymousCoinsGuid;
    int currentLevelNum = 0;
    std::string currentTierName, currentWorkshopLevelName;
    int numEnemiesSpawned = 0, maxEnemiesPerRound = 0, clonesCreated = 0;
    /// In the queue at a time.
    int maxSpawnsPerPlayer = 1;
    /// With commas between them.
    std::string spawnableEnemies;
    std::map<std::string, int> eliteBitCosts, spawnCoinCosts;
    ExtensionSpawnQueuePreview spawnQueuePreview;

    static void Describe(TypeOf<ExtensionGameInfo>& type);
};

} // namespace tarnwick
