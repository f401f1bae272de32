#pragma once
#include "engine/describe/Node.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

// The messages between the game and the extension's backend, with the backend's field names.

/// A single change, in either direction.
struct EventResponse
{
    /// What has changed, such as "bits/alice".
    std::string path;
    /// Its new value.
    Node data;

    static void Describe(TypeOf<EventResponse>& type);
};

/// All changes that were pending at that time.
struct ExtensionChanges
{
    /// Where to continue reading. The content is up to the backend.
    std::string last;
    std::vector<EventResponse> changes;

    static void Describe(TypeOf<ExtensionChanges>& type);
};

/// A viewer's request. The fields after the first three depend on its type.
struct ExtensionTwitchRequest
{
    static constexpr std::string_view SpawnEnemy = "spawnEnemy", GameOverBet = "gameOverBet", KillerBet = "killerBet",
                                      Clone = "clone";

    std::string messageType, username;
    /// When the viewer sent it.
    uint64_t time = 0;

    static void Describe(TypeOf<ExtensionTwitchRequest>& type);
};

/// Robots are identified by their spawn ids.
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

/// Tells whether the backend accepts that streamer.
struct RegisterTwitchUsernameResponse
{
    bool success = false;
    std::string twitchID, twitchUsername;

    static void Describe(TypeOf<RegisterTwitchUsernameResponse>& type);
};

// Data that viewers see.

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

/// A viewer's position in the queue, starting at 1.
struct PlayerSpawnMetaData
{
    int queuePosition = 0;
    ExtensionQueuedEnemy enemySpawnInfo;

    static void Describe(TypeOf<PlayerSpawnMetaData>& type);
};

struct ExtensionSpawnQueuePreview
{
    /// The first robots in the queue.
    std::vector<ExtensionQueuedEnemy> queuedEnemies;
    /// The length of the whole queue.
    int numEnemiesInQueue = 0;

    static void Describe(TypeOf<ExtensionSpawnQueuePreview>& type);
};

struct ExtensionGameInfo
{
    bool useRules = true, gameIsConnectedAndStarted = false;
    /// The balance of viewers whose names the game does not know.
    int currentAnonymousCoins = 0;
    int startingCoins = 0;
    /// The amount that every viewer was last reset to. A new id in `resetAnonymousCoinsGuid` means that it has happened
    /// again.
    int resetAnonymousCoins = 0;
    std::string resetAnonymousCoinsGuid;
    int currentLevelNum = 0;
    std::string currentTierName, currentWorkshopLevelName;
    int numEnemiesSpawned = 0, maxEnemiesPerRound = 0, clonesCreated = 0;
    /// Maximum number in the queue at a time.
    int maxSpawnsPerPlayer = 1;
    /// Separated by commas.
    std::string spawnableEnemies;
    std::map<std::string, int> eliteBitCosts, spawnCoinCosts;
    ExtensionSpawnQueuePreview spawnQueuePreview;

    static void Describe(TypeOf<ExtensionGameInfo>& type);
};

} // namespace tarnwick
