#pragma once
#include "core/foundation/Singleton.h"
#include "core/persistence/SaveFolder.h"
#include "core/settings/DifficultyTier.h"
#include "core/util/PooledTemplate.h"
#include "engine/describe/TypeOf.h"
#include "flow/EnemyCount.h"
#include "twitch/RoundSpawnInfo.h"
#include <deque>
#include <unordered_set>

namespace tarnwick
{

class Collider;

/// Settings for the robots that the game sends itself, for one tier.
struct TwitchTierConfig
{
    DifficultyTier Tier = DifficultyTier::None;
    /// From 0 to 1.
    float ArmorChance = 0;

    static void Describe(TypeOf<TwitchTierConfig>& type);
};

/// Sends the robots that viewers request into the arena, each carried by a member of the audience, and fills the fight
/// up with robots of its own.
///
/// Viewers type "!spawn", "!spawnally" and "!clone", and pay with their coins. All requests wait in one queue, which
/// continues from fight to fight until the run is lost. It is saved together with the run.
class TwitchEnemySpawnManager : public Singleton<TwitchEnemySpawnManager>
{
public:
    int CloneCost = 0, MaxClones = 0;
    /// Minimum time between two robots. The first applies if the next one is a viewer's, the second if it is the game's
    /// own.
    float SecondsBetweenViewerSpawns = 0, SecondsBetweenAutoSpawns = 0;
    /// No more robots are sent while this many others are alive. The player does not count.
    int MaxEnemiesToAutoSpawnMore = 0, MaxEnemiesToSpawnMoreViewers = 0;
    std::vector<TwitchTierConfig> TierConfigs;
    /// Where robots land if the level has no places for them. Only the collider's bounds are used.
    Ref<Collider> ReinforcementSpawnArea;
    /// The objects need an EnemyNameTag. The robots of other players also use this pool.
    PooledTemplate TwitchEnemyNameTagPool;
    /// Delay in seconds with which viewers see the stream.
    float TwitchStreamToChatDelay = 0;
    /// Minimum number of viewers' robots in a level that has enemies of its own.
    int MinViewerSpawnsPerWorkshopLevel = 0;

    static void Describe(TypeOf<TwitchEnemySpawnManager>& type);

    void Initialize();
    bool IsListening() const { return _hasAddedChatListener; }
    /// Adds the request to the queue, behind all for which as many bits or more were spent. Does not check or take any
    /// payment.
    void EnqueueEnemy(TwitchSpawnRequest request);
    /// Adds a robot for a fictitious viewer.
    void DebugEnqueueEnemy(const std::string& spawnID);
    const std::vector<TwitchSpawnRequest>& GetSpawnQueue() const { return _enemySpawnQueue; }
    /// Moves requests forward if their viewers have spent bits in the extension.
    void UpdateBitsAndQueuePositions();
    /// Adds the waiting robots for TwitchCurrencyManager::SaveIfChanged, if they have changed.
    void AddChanges(std::vector<SaveFolder::LargeRecord>& records);
    /// Call this when a robot starts or stops waiting.
    void MarkWaitingRobotsChanged() { _hasUnsavedRobots = true; }
    /// Applies to those of the viewer's robots that are on their way.
    void TrySetEmoteForLaterSpawn(const std::string& userName, const ChatEmote& emote);

    /// Spawns the robot at once. Null if that is not possible.
    Character* SpawnEnemy(const TwitchSpawnRequest& request, const Vector3& position);
    /// False if the fight for which the robot set out is over. It is not needed any more then.
    bool IsExpected(const TwitchSpawnRequestData& request) const;
    void OnSpawnedEnemyFromAudience();

    // The current fight.
    /// True if more robots are going to arrive.
    bool IsWaitingToSpawnEnemies() const;
    int GetNumEnemiesToSpawn(DifficultyTier tier) const;
    int GetNumEnemiesToSpawn() const;
    int GetNumEnemiesSpawned() const { return _currentRound ? _currentRound->NumEnemiesSpawned() : 0; }
    /// Excludes those that are still on their way.
    int GetNumEnemiesVisuallySpawned() const;
    /// Viewers' robots that are still on their way come in the next fight.
    void TargetNewRound();
    /// Viewers' robots that are still alive come again.
    void OnLevelSkippedByPlayer();
    /// The enemies that the player is going to face: as many of the waiting ones as there is room for, and then the
    /// game's own, which are picked now.
    std::vector<EnemyCount> PlanFight();

    // The price list.
    /// The robots that viewers can request in this tier, the cheapest first, in messages of at most this length.
    std::vector<std::string> GetPriceList(size_t mostBytes) const;
    /// Ids of the robots that viewers can request now, separated by commas.
    std::string GetSpawnableEnemies() const;
    // Keyed by the robots' spawn ids.
    std::map<std::string, int> GetEnemyCoinCosts() const;
    /// Contains only robots that cost bits, and is empty if there are none.
    std::map<std::string, int> GetEnemyBitCosts() const;

    void OnFrame() override;

private:
    // Defined in TwitchSpawnCommands.cpp.
    void onTwitchChatMessage(const ChatMessage& message);
    void onCloneCommand(const ChatMessage& message);
    void onSpawnCommand(const ChatMessage& message, const std::vector<std::string>& words);
    bool hasReachedMaximum(const Character& enemy) const;
    static bool hasReachedTierOf(const Character& enemy);
    /// Why the robot cannot be sent now. Empty if it can.
    std::string whyNotNow(const Character& enemy) const;
    /// True if there is room for it in the current fight, after everything that is before it in the queue.
    bool comesInThisFight(const TwitchSpawnRequestData& request) const;

    void loadWaitingRobots();
    void sendNextOne();
    /// How many more robots there is room for in the current fight. There is always room for the first opponent.
    int placesLeft() const;
    /// True if the current fight may have another robot of this kind, besides those that are `coming` but have not set
    /// out yet.
    bool isWithinLimit(const TwitchSpawnRequestData& request, const std::vector<TwitchSpawnRequest>& coming = {}) const;
    void beginRound(const std::vector<TwitchSpawnRequest>& comingAgain);
    void addToQueue(TwitchSpawnRequest request);
    TwitchSpawnRequest dequeueEnemy(TwitchSpawnRequest next);
    /// The robots that are still to come in the current fight, in their order. Null stands for one of the game's own.
    std::vector<TwitchSpawnRequest> lineUp() const;
    TwitchSpawnRequest makeAutomaticRequest();
    void startAudienceMemberSpawnEnemy(const TwitchSpawnRequest& request);
    /// Remembers which request the robot came from, and when it falls.
    void linkToRequest(Character& robot, const TwitchSpawnRequest& request);
    void giveNameTag(Character& robot);
    void onCutsceneExited();
    Routine triggerEmoteAndMarkSpawned(TwitchSpawnRequest request);
    void countArrivals();

    bool spawningCurrentlyDisabled() const;
    const TwitchTierConfig* getCurrentTierConfig() const;
    std::optional<Vector3> tryGetSpawnLocation(const TwitchSpawnRequestData& request) const;
    void onLevelDefeated();
    void onGameOver();
    void onEnemySpawnedFromLevelSpawnPoint() { _currentRound->OnEnemySpawnedFromLevelSpawnPoint(); }
    Routine announceNextRound();

    bool _hasAddedChatListener = false;
    /// Empty until the first game.
    std::optional<RoundSpawnInfo> _currentRound;
    double _lastEnemySpawnTime = 0;
    /// Robots that have arrived are counted with a short delay, so that the fight is not won in between.
    double _timeToIncreaseEnemySpawnCount = -1;
    int _enemySpawnCountToIncrease = 0;
    std::vector<TwitchSpawnRequest> _enemySpawnQueue;
    int64_t _requestsSoFar = 0;
    /// The owners of the requests, in lower case. This avoids searching the queue, which may have thousands of entries.
    std::unordered_multiset<std::string> _viewersInQueue;
    /// The game's own robots that come next in this fight.
    std::deque<Ref<Character>> _plannedEnemies;
    bool _hasUnsavedRobots = false;
    /// In the last frame of the fight.
    bool _hadPlacesLeft = false;
    /// In real time.
    double _nextSave = 0;
};

} // namespace tarnwick
