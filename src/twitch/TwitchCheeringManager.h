#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "twitch/TwitchCheerAward.h"
#include "twitch/TwitchSpawnRequestData.h"

namespace tarnwick
{

class TwitchCheerAwardPresentation;

/// Turns bits from cheering viewers into cheer bots, which help the player and leave an award when they die or the
/// fight is won. An amount that is too small for a bot goes into the run's pool, and the viewer who fills the pool gets
/// the bot. Waiting bots are saved, and outlast the run.
class TwitchCheeringManager : public Singleton<TwitchCheeringManager>
{
public:
    std::vector<TwitchCheerAward> AwardData;
    Ref<TwitchCheerAwardPresentation> AwardPresentationTemplate;
    /// One of these appears as an award.
    std::vector<EnemyType> AllySpawns;
    /// The price of a cheer bot in bits.
    int MinBitsForCheerBot = 100;
    /// Any more wait for later levels.
    int MaxCheerBotsPerRound = 1;
    /// Numbers of clones from which another clone becomes a rarer award, or none.
    int ReduceCloneWeightIfMoreThan = 0, ZeroCloneWeightIfMoreThan = 0;

    static void Describe(TypeOf<TwitchCheeringManager>& type);
    void Initialize();

    /// Picks a random award and shows it there. `spawnRequest` is the request for the bot that has died, and may be
    /// null.
    void CreateCheerAwardPresentation(const Vector3& worldPosition, const TwitchSpawnRequest& spawnRequest);
    /// Call it when the player is about to get the award. If this returns false, the bot comes again instead.
    bool FinishAward(const TwitchSpawnRequest& spawnRequest);
    void ApplyCheerAward(TwitchCheerAwardType awardType, const Vector3& spawnPosition, const std::string& cheerUserName,
                         const std::optional<ChatEmote>& emoteData);
    bool ShouldWeightBeZero(TwitchCheerAwardType awardType) const;
    bool ShouldWeightBeReduced(TwitchCheerAwardType awardType) const;
    std::vector<std::shared_ptr<Sprite>> GetAllCheerRewardSprites() const;

    /// Called for a bot that has been paid for but could not appear yet.
    void SendWithLaterLevel(const std::string& userName);
    /// Called for bots that were interrupted. They come before those that have not had their turn yet.
    void SendAgain(const std::vector<TwitchSpawnRequest>& bots);
    const std::vector<TwitchSpawnRequest>& GetBotsOfLaterLevels() const { return _cheerBotsToSpawnInFutureRounds; }
    const std::vector<TwitchSpawnRequest>& GetBotsWithUnfinishedAward() const { return _botsWithUnfinishedAward; }

    void DebugEnqueueCheerBot();

private:
    void onTwitchChatMessage(const ChatMessage& message);
    void onLevelSpawned();
    void onLevelDefeated();
    void enqueueCheerBot(const std::string& userName, const std::optional<ChatEmote>& emoteData);
    TwitchSpawnRequest makeCheerBot(const std::string& userName, const std::optional<ChatEmote>& emoteData) const;

    std::vector<TwitchSpawnRequest> _cheerBotsToSpawnInFutureRounds;
    /// Their award can be seen, but the player has not got it yet.
    std::vector<TwitchSpawnRequest> _botsWithUnfinishedAward;
    int _numCheerBotsQueuedThisRound = 0;
    TwitchCheerAwardType _previousCheerAward = TwitchCheerAwardType::None;
    bool _hasAddedChatListener = false;
};

} // namespace tarnwick
