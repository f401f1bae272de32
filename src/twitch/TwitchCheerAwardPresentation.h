#pragma once
#include "core/input/TweenHash.h"
#include "twitch/TwitchCheerAward.h"
#include "twitch/TwitchSpawnRequestData.h"

namespace tarnwick
{

class Image;

/// Rises where a cheer bot has fallen, cycles through all awards, and stops at the one that the player gets.
class TwitchCheerAwardPresentation : public Component
{
public:
    /// Seconds. If the movement takes longer, there is no award.
    float TimeToLive = 0;
    Ref<Image> SpriteRenderer;
    TweenHash MoveHash, ScaleHash;
    Vector3 MoveDistance;
    float WaitBetweenSprites = 0.1f;
    float StartScale = 0;

    static void Describe(TypeOf<TwitchCheerAwardPresentation>& type);

    void StartPresentation(const std::shared_ptr<Sprite>& imageSprite, TwitchCheerAwardType awardType,
                           const TwitchSpawnRequest& spawnRequest, const std::string& dialogueID,
                           const std::optional<ChatEmote>& emoteData);
    void OnFrame() override;

private:
    void onMoveCompleted();

    float _timeElapsed = 0;
    TwitchCheerAwardType _awardType = TwitchCheerAwardType::None;
    TwitchSpawnRequest _spawnRequest;
    /// Cleared once the award is shown.
    std::vector<std::shared_ptr<Sprite>> _allPossibleSprites;
    std::shared_ptr<Sprite> _winningSprite;
    std::string _dialogueID;
    std::optional<ChatEmote> _emoteData;
};

/// Sits on the robot that leaves an award when it dies.
class AwardCheerPresentOnDeath : public Component
{
public:
    void OnStarted() override;

private:
    void onDeath();
};

} // namespace tarnwick
