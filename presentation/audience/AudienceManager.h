#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "presentation/audience/AudienceBotMatrixList.h"
#include "twitch/TwitchSpawnRequestData.h"

namespace tarnwick
{

class AudienceRoot2019;
class LevelEditorArenaSettings;
class WorldAudioSource;

enum class AudienceReactionType
{
    None,
    Idle,
    VictoryCheer,
    PlayerDeath,
    GameOver,
    IntroAmazed
};

/// One way to show a reaction.
struct AudienceMatrixTransformerList
{
    /// Each variant of robots moves as one of these does; else all robots are shared out among them.
    bool OneTransformerPerAudienceVariant = true;
    std::vector<Ref<Object>> MatrixTransformerTemplates;

    static void Describe(TypeOf<AudienceMatrixTransformerList>& type);
};

struct AudienceReactionConfiguration
{
    AudienceReactionType ReactionType = AudienceReactionType::None;
    /// Played before it, for so many seconds.
    AudienceReactionType IntroToPlay = AudienceReactionType::None;
    float IntroDuration = 0;
    /// Never the same twice in a row, where there is a choice.
    std::vector<AudienceMatrixTransformerList> Variants;

    static void Describe(TypeOf<AudienceReactionConfiguration>& type);
    /// None when there are no variants.
    const AudienceMatrixTransformerList* GetRandomReactionTransformList();

private:
    int _lastReactionPicked = -1;
};

/// Fills the stands with small robots, and lets them follow the fight. None of them is an object: each variant is drawn
/// at once.
class AudienceManager : public Singleton<AudienceManager>
{
public:
    float SpaceBetweenRobots = 1;
    /// Of each variant, what it looks like: a MeshRenderer. Its front is -x.
    std::vector<Ref<Object>> AudienceTemplates;
    int AudienceVariantsToSpawn = 1;
    std::vector<AudienceReactionConfiguration> Reactions;
    PooledTemplate AudienceSpawnEnemyAnimatorPool;
    /// Cheers grow louder towards the ends of the arena.
    float AudienceVolumeGainPerPlayerZ = 0, AudienceMinVolume = 0, AudienceMaxVolume = 1;

    static void Describe(TypeOf<AudienceManager>& type);

    /// Everybody takes a new seat.
    void InitializeAudienceDataForLevel(const LevelEditorArenaSettings& arenaSettings);
    void PlayAudienceReaction(AudienceReactionType reactionType);
    /// Whether anybody is in his seat.
    bool HasTwitchSpawnsAvailable() const;
    /// Somebody flies off to bring a viewer's enemy to the arena; nobody when all are under way.
    void MakeRandomAudienceMemberSpawnEnemy(const TwitchSpawnRequest& twitchSpawnRequestData,
                                            const Vector3& spawnLocation);
    /// Whoever sits next to that object, not further away than `reach`, is where it is from now on. False for nobody.
    bool LetNearestFollow(Object& leader, float reach);
    void ReleaseFollower(const Object& leader);
    /// Where anybody sits; none in an empty stadium.
    std::optional<Matrix> GetRandomAudienceMatrix() const;
    /// The same, but rather of somebody whom the player sees.
    std::optional<Matrix> GetRandomAudienceMatrixInView() const;
    const std::vector<AudienceBotMatrixList>& MatrixLists() const { return _matrixLists; }

    void OnStarted() override;
    /// When those who carry somebody have moved.
    void OnLateFrame() override;

private:
    std::vector<AudienceSeat> seatsFor(const LevelEditorArenaSettings& settings) const;
    void draw();
    void followThePlayer();
    void stopCheering();
    void onArenaLiftStartedDown();

    std::vector<AudienceBotMatrixList> _matrixLists;
    std::vector<Ref<Object>> _activeMatrixTransformers;
    Ref<WorldAudioSource> _audienceCheeringAudioSource;
    double _timeToTransitionToReaction = 0;
    AudienceReactionType _reactionToTransitionTo = AudienceReactionType::None;
};

} // namespace tarnwick
