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

/// How the game's own robots come in one tier.
struct TwitchTierConfig
{
    DifficultyTier Tier = DifficultyTier::None;
    /// From 0 to 1.
    float ArmorChance = 0;

    static void Describe(TypeOf<TwitchTierConfig>& type);
};

/// Sends the robots that viewers ask for into the arena, each with one of the audience, and fills a fight up with some
/// of its own.
///
/// Viewers type "!spawn", "!spawnally" and "!clone", and pay with their coins. Requests wait in one queue; it goes on
/// from fight to fight, until the run is lost, and is saved as the run is.
class TwitchEnemySpawnManager : public Singleton<TwitchEnemySpawnManager>
{
public:
    int CloneCost = 0, MaxClones = 0;
    /// Between two robots that set out: if the next is a viewer's, and if it is the game's.
    float SecondsBetweenViewerSpawns = 0, SecondsBetweenAutoSpawns = 0;
    /// None sets out while so many others are alive; the player does not count.
    int MaxEnemiesToAutoSpawnMore = 0, MaxEnemiesToSpawnMoreViewers = 0;
    std::vector<TwitchTierConfig> TierConfigs;
    /// Where they land in a level that does not say it. Only its box counts.
    Ref<Collider> ReinforcementSpawnArea;
    /// Of EnemyNameTag; robots of other players get theirs from it, too.
    PooledTemplate TwitchEnemyNameTagPool;
    /// Seconds by which viewers see everything later.
    float TwitchStreamToChatDelay = 0;
    /// In a level with enemies of its own, so many may come in addition to them.
    int MinViewerSpawnsPerWorkshopLevel = 0;

    static void Describe(TypeOf<TwitchEnemySpawnManager>& type);

    void Initialize();
    bool IsListening() const { return _hasAddedChatListener; }
    /// At the end of the queue, whatever it costs.
    void EnqueueEnemy(TwitchSpawnRequest request);
    /// From a viewer who does not exist.
    void DebugEnqueueEnemy(const std::string& spawnID);
    const std::vector<TwitchSpawnRequest>& GetSpawnQueue() const { return _enemySpawnQueue; }
    /// What viewers have placed in the extension puts them further to the front.
    void UpdateBitsAndQueuePositions();
    /// What TwitchCurrencyManager::SaveIfChanged has to save of the robots that wait.
    void AddChanges(std::vector<SaveFolder::LargeRecord>& records);
    /// Some wait that did not, or the other way round.
    void MarkWaitingRobotsChanged() { _hasUnsavedRobots = true; }
    /// For those of his robots that are on their way.
    void TrySetEmoteForLaterSpawn(const std::string& userName, const ChatEmote& emote);

    /// At once; null when it cannot be.
    Character* SpawnEnemy(const TwitchSpawnRequest& request, const Vector3& position);
    /// False once the fight is over for which it set out. Then nobody needs the robot any more.
    bool IsExpected(const TwitchSpawnRequestData& request) const;
    void OnSpawnedEnemyFromAudience();

    // The present fight.
    /// Some are still to come.
    bool IsWaitingToSpawnEnemies() const;
    int GetNumEnemiesToSpawn(DifficultyTier tier) const;
    int GetNumEnemiesToSpawn() const;
    int GetNumEnemiesSpawned() const { return _currentRound ? _currentRound->NumEnemiesSpawned() : 0; }
    /// Without those on their way.
    int GetNumEnemiesVisuallySpawned() const;
    void TargetNewRound();
    void OnLevelSkippedByPlayer() { TargetNewRound(); }
    /// Whom the player is going to meet: of those that wait, as many as have room, and then those of the game, which
    /// are drawn now.
    std::vector<EnemyCount> PlanFight();

    // The price list.
    /// What they may ask for in this tier, in one line. The cheapest are left out if that would be too long.
    std::string GetPriceList(size_t mostBytes) const;
    /// What viewers may ask for now: ids, with commas between them.
    std::string GetSpawnableEnemies() const;
    // By the robots' ids.
    std::map<std::string, int> GetEnemyCoinCosts() const;
    /// Of those that cost bits; empty when none does.
    std::map<std::string, int> GetEnemyBitCosts() const;

    void OnFrame() override;

private:
    // TwitchSpawnCommands.cpp
    void onTwitchChatMessage(const ChatMessage& message);
    void onCloneCommand(const ChatMessage& message);
    void onSpawnCommand(const ChatMessage& message, const std::vector<std::string>& words);
    bool hasReachedMaximum(const Character& enemy) const;
    static bool hasReachedTierOf(const Character& enemy);
    /// Why the robot cannot be sent now; empty if it can.
    std::string whyNotNow(const Character& enemy) const;
    /// There is a place for it in the present fight, behind all that are before it in the queue.
    bool comesInThisFight(const TwitchSpawnRequestData& request) const;

    void loadWaitingRobots();
    void sendNextOne();
    /// More than these have no room in the present fight.
    int placesLeft() const;
    TwitchSpawnRequest dequeueEnemy();
    TwitchSpawnRequest makeAutomaticRequest();
    void startAudienceMemberSpawnEnemy(const TwitchSpawnRequest& request);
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
    /// None before the first game.
    std::optional<RoundSpawnInfo> _currentRound;
    double _lastEnemySpawnTime = 0;
    /// Those that have arrived count a moment later, so that no fight is won in between.
    double _timeToIncreaseEnemySpawnCount = -1;
    int _enemySpawnCountToIncrease = 0;
    std::vector<TwitchSpawnRequest> _enemySpawnQueue;
    /// Whose they are, in small letters; thousands may be waiting.
    std::unordered_multiset<std::string> _viewersInQueue;
    /// Of the game's own, those that come next in this fight.
    std::deque<Ref<Character>> _plannedEnemies;
    bool _hasUnsavedRobots = false;
    /// In real time.
    double _nextSave = 0;
};

} // namespace tarnwick
