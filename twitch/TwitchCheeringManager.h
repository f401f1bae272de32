#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "twitch/TwitchCheerAward.h"
#include "twitch/TwitchSpawnRequestData.h"

namespace tarnwick
{

class TwitchCheerAwardPresentation;

/// Viewers cheer with bits, and cheer bots come of them: helpers of the player that leave him an award when they fall.
/// What is too little for one waits in the pool of the run, and whoever fills that up gets the bot. Bots that wait are
/// saved, and outlast the run.
class TwitchCheeringManager : public Singleton<TwitchCheeringManager>
{
public:
    std::vector<TwitchCheerAward> AwardData;
    Ref<TwitchCheerAwardPresentation> AwardPresentationTemplate;
    /// Of these one comes as an award.
    std::vector<EnemyType> AllySpawns;
    /// The price of a cheer bot.
    int MinBitsForCheerBot = 100;
    /// More wait for the next levels.
    int MaxCheerBotsPerRound = 1;
    /// From so many on, clones are a rarer award, or none.
    int ReduceCloneWeightIfMoreThan = 0, ZeroCloneWeightIfMoreThan = 0;

    static void Describe(TypeOf<TwitchCheeringManager>& type);
    void Initialize();

    /// Draws an award, and shows it there. The request is that of the bot that has fallen; may be none.
    void CreateCheerAwardPresentation(const Vector3& worldPosition, const TwitchSpawnRequest& spawnRequest);
    void ApplyCheerAward(TwitchCheerAwardType awardType, const Vector3& spawnPosition, const std::string& cheerUserName,
                         const std::optional<ChatEmote>& emoteData);
    bool ShouldWeightBeZero(TwitchCheerAwardType awardType) const;
    bool ShouldWeightBeReduced(TwitchCheerAwardType awardType) const;
    std::vector<std::shared_ptr<Sprite>> GetAllCheerRewardSprites() const;

    /// It was paid for, and could not come yet.
    void SendWithLaterLevel(const std::string& userName, const std::optional<ChatEmote>& emoteData = {});
    const std::vector<TwitchSpawnRequest>& GetBotsOfLaterLevels() const { return _cheerBotsToSpawnInFutureRounds; }

    void DebugEnqueueCheerBot();

private:
    void onTwitchChatMessage(const ChatMessage& message);
    void onLevelSpawned();
    void enqueueCheerBot(const std::string& userName, const std::optional<ChatEmote>& emoteData);
    TwitchSpawnRequest makeCheerBot(const std::string& userName, const std::optional<ChatEmote>& emoteData) const;

    std::vector<TwitchSpawnRequest> _cheerBotsToSpawnInFutureRounds;
    int _numCheerBotsQueuedThisRound = 0;
    TwitchCheerAwardType _previousCheerAward = TwitchCheerAwardType::None;
    bool _hasAddedChatListener = false;
};

} // namespace tarnwick
