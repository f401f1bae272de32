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
    /// If true, each variant of robots uses one of these transformers. Otherwise, the transformers are spread over all
    /// robots.
    bool OneTransformerPerAudienceVariant = true;
    std::vector<Ref<Object>> MatrixTransformerTemplates;

    static void Describe(TypeOf<AudienceMatrixTransformerList>& type);
};

struct AudienceReactionConfiguration
{
    AudienceReactionType ReactionType = AudienceReactionType::None;
    /// This reaction is played first, for `IntroDuration` seconds.
    AudienceReactionType IntroToPlay = AudienceReactionType::None;
    float IntroDuration = 0;
    /// If there are several, the same one is never picked twice in a row.
    std::vector<AudienceMatrixTransformerList> Variants;

    static void Describe(TypeOf<AudienceReactionConfiguration>& type);
    /// Null if there are no variants.
    const AudienceMatrixTransformerList* GetRandomReactionTransformList();

private:
    int _lastReactionPicked = -1;
};

/// Fills the stands with small robots that react to the fight. They are not Objects: all robots of a variant are drawn
/// together.
class AudienceManager : public Singleton<AudienceManager>
{
public:
    float SpaceBetweenRobots = 1;
    /// The look of each variant. Each needs a MeshRenderer, and its front must face -x.
    std::vector<Ref<Object>> AudienceTemplates;
    int AudienceVariantsToSpawn = 1;
    std::vector<AudienceReactionConfiguration> Reactions;
    PooledTemplate AudienceSpawnEnemyAnimatorPool;
    /// Cheers are louder near the ends of the arena.
    float AudienceVolumeGainPerPlayerZ = 0, AudienceMinVolume = 0, AudienceMaxVolume = 1;

    static void Describe(TypeOf<AudienceManager>& type);

    /// Distributes new seats to everyone.
    void InitializeAudienceDataForLevel(const LevelEditorArenaSettings& arenaSettings);
    void PlayAudienceReaction(AudienceReactionType reactionType);
    /// True if any member of the audience is in their seat.
    bool HasTwitchSpawnsAvailable() const;
    /// Makes a random member fly to the arena and spawn a viewer's enemy there. Does nothing if all of them are already
    /// on their way.
    void MakeRandomAudienceMemberSpawnEnemy(const TwitchSpawnRequest& twitchSpawnRequestData,
                                            const Vector3& spawnLocation);
    /// Draws the member who sits closest to `leader` at the leader's position from now on. Returns false if nobody sits
    /// within `reach`.
    bool LetNearestFollow(Object& leader, float reach);
    void ReleaseFollower(const Object& leader);
    /// The position of a random seat. Empty if nobody is in the stadium.
    std::optional<Matrix> GetRandomAudienceMatrix() const;
    /// The same, but prefers seats that the player can see.
    std::optional<Matrix> GetRandomAudienceMatrixInView() const;
    const std::vector<AudienceBotMatrixList>& MatrixLists() const { return _matrixLists; }
    /// Where the members of a list are drawn now. Leaves out those who would cover the player's view. Empty while the
    /// arena is not shown.
    std::span<const Matrix> GetDrawnMatricies(const AudienceBotMatrixList& list) const;

    void OnStarted() override;
    /// Runs late, because carriers must have moved before the audience is drawn.
    void OnLateFrame() override;

private:
    std::vector<AudienceSeat> seatsFor(const LevelEditorArenaSettings& settings) const;
    bool isThere() const;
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
