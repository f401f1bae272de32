#pragma once
#include "core/foundation/Singleton.h"
#include "flow/LevelDescription.h"

namespace tarnwick
{

class AutomatedLaserBlastSource;
class JumpPad;
class LevelChoice;
class LevelHazard;
class LevelLists;
class LevelSpawner;
class MeleeImpactArea;
class OutsideArenaSpawnPoint;
class Sprite;
class StoryCheckpoint;
class TrackedLevelObjects;
struct LevelEditorLevelData;

/// Knows all levels, chooses the next one of a run, spawns it and clears it away. The work is done by its members; see
/// flow/levels.
class LevelManager : public Singleton<LevelManager>
{
public:
    /// The lists of the story, the endless mode, all challenges, duels, and last bot standing.
    std::string PathUnderAssets, EndlessPathUnderAssets, ChallengePathUnderAssets, Multiplayer1v1PathUnderAssets,
        BattleRoyalePathUnderAssets;

    LevelManager();
    ~LevelManager() override;
    static void Describe(TypeOf<LevelManager>& type);
    /// Reads the lists; throws when one is faulty.
    void Initialize();

    // The levels of the present mode. What is not there is none.
    const LevelDescription* GetLevelWithID(const std::string& levelID) const;
    bool HasLevelWithID(const std::string& levelID) const { return GetLevelWithID(levelID); }
    /// The one at which the run stands. After a victory that is already the next one.
    std::string GetCurrentLevelID() const;
    const LevelDescription* GetCurrentLevelDescription() const;
    /// The one that is there. Empty before the first.
    const std::string& GetLastSpawnedLevelID() const;
    const LevelDescription* GetLastSpawnedLevelDescription() const;
    bool LastSpawnedLevelHasTag(LevelTags tag) const;
    bool IsCurrentLevelPlayfabHosted() const;
    void AddLevelToBattleRoyaleLevels(std::shared_ptr<LevelDescription> levelDescription);
    bool HasBattleRoyaleLevelWithID(const std::string& levelID) const;
    std::shared_ptr<Sprite> GetPreviewSpriteForCurrentLevel() const;

    // How far the run has come.
    int GetNumberOfLevelsWon() const;
    bool HasPassedFirstLevel() const { return GetNumberOfLevelsWon() > 0; }
    void MarkCurrentLevelAsWon();
    int CountOfLevelsInSet() const;
    bool HasBeatenAllLevelsInSet() const { return GetNumberOfLevelsWon() >= CountOfLevelsInSet(); }
    bool IsOnLastLevelsInSet() const;
    bool ShouldCelebrateArenaVictoryForCurrentLevel() const;
    bool ShouldReturnToElevatorAfterVictory() const;

    // Choosing. The tag None filters nothing.
    void ResetCurrentLevelToStart();
    /// The story has gone on to another chapter than the run: somebody left in the middle of a chapter's last scene.
    bool IsRunBehindStory() const;
    /// Makes it the run's current level; where there is none to choose, the run stays at its level.
    void PickNextLevel(LevelTags onlyIncludeLevelsWithTags = LevelTags::None,
                       LevelTags excludeLevelsWithTags = LevelTags::None);
    /// Empty for none.
    std::string GetRandomLevelID(LevelTags onlyIncludeLevelsWithTags, LevelTags excludeLevelsWithTags);

    // Spawning.
    /// These two throw for a file that cannot be read; a text that is no level gives none.
    static std::string LoadLevelJSONFromPath(const std::string& levelJSONPath);
    static std::shared_ptr<LevelEditorLevelData> LoadLevelEditorLevelData(const std::string& levelJSONPath);
    /// Builds the run's level, or another one, at once or over several frames. "LevelSpawned" and the callback follow,
    /// unless neither it nor a replacement could be built.
    Routine SpawnCurrentLevel(bool isAsync, std::string overrideLevelID = {}, Callback<> completeCallback = {});
    void SpawnCurrentLevelNow();
    bool IsSpawningCurrentLevel() const;
    /// The last spawn has left no level.
    bool HasSpawnFailed() const;
    /// The root of the level; may be none.
    Object* GetCurrentLevelTransform() const;
    bool HasAnyLevelLoaded() const { return GetCurrentLevelTransform(); }
    bool IsChildOfPrimaryLevelRoot(const Object& potentialTransform) const;
    /// Its document is not built in.
    bool IsWorkshopLevel() const;
    /// Which of the document's difficulties is played; -1 for none.
    int GetWorkshopDifficultyIndex() const;
    bool IsCurrentLevelHidingTheArena() const;
    const std::string& GetCurrentLevelTitle() const;
    const std::string& GetCurrentLevelAuthorName() const;
    const std::string& GetCurrentLevelIntroDialogueTag() const;

    // Clearing away.
    /// All below LevelSpecificWorldRoot goes at the end of the frame. "LevelCleanupStarted" comes first.
    void CleanUpLevelThisFrame();
    /// The levels that stayed while others were swapped in. "LevelUnloaded" follows.
    void CleanUpLevelRootsWaitingForDestruction();
    bool HasLevelRootsWaitingForDestruction() const { return !_levelRootsWaitingForDestruction.empty(); }

    // Levels that follow one another without the lift. The first two do nothing for the run's current level.
    void SwapInLevel(const std::string& levelID, const std::string& additionalLevelIDToLoad,
                     Callback<> levelLoadedCallback);
    void SwapInLevelWithoutCleaningUpOldOne(const std::string& levelID, Callback<> completeCallback);
    void SwapInLevelAsNotCurrentLevelWithoutCleaningUpOldOne(const std::string& levelID, Callback<> completeCallback);
    bool IsCurrentlySwappingInLevel() const { return _currentlySwappingInLevel; }
    /// A built-in document beside the level, such as a waiting room.
    void SpawnLevelWithIDNextToMainLevel(const std::string& levelID);
    Object* GetAdditionalLevelWorldRoot() const { return _currentAdditionalLevelTransform; }
    void MoveAdditionalLevelWorldRoot(const Vector3& moveDelta);

    // What enemies look out for. Of equally near ones the first counts; the answer may be none.
    void TrackJumpPad(JumpPad& jumpPad);
    void UnTrackJumpPad(JumpPad& jumpPad);
    void TrackLevelHazard(LevelHazard& levelHazard);
    void UnTrackLevelHazard(LevelHazard& levelHazard);
    void TrackAutomatedLaserBlastSource(AutomatedLaserBlastSource& source);
    void UnTrackAutomatedLaserBlastSource(AutomatedLaserBlastSource& source);
    Object* GetClosestJumppadTransformsBelowY(const Vector3& position, float belowWorldY) const;
    LevelHazard* GetClosestLevelHazard(const Vector3& position) const;
    AutomatedLaserBlastSource* GetClosestAutomatedLaserSource(const Vector3& position) const;

    // What stands in the level; or none.
    OutsideArenaSpawnPoint* GetOutsideArenaSpawnPointForInitialSpawn(bool isFirstEscapedHuman) const;
    StoryCheckpoint* GetActiveStoryCheckPointInLevel(bool targetStoryAlly) const;
    /// By its index in the level.
    MeleeImpactArea* GetNonMovingMeleeImpactAreaWithID(int environmentMeleeAreaID) const;

private:
    Routine waitThenSwapInLevel(std::string additionalLevelIDToLoad, Callback<> levelLoadedCallback);

    const std::unique_ptr<LevelLists> _lists;
    const std::unique_ptr<LevelChoice> _choice;
    const std::unique_ptr<LevelSpawner> _spawner;
    const std::unique_ptr<TrackedLevelObjects> _tracked;
    Ref<Object> _currentAdditionalLevelTransform;
    std::vector<Ref<Object>> _levelRootsWaitingForDestruction;
    bool _currentlySwappingInLevel = false;
    Running _swap;
};

} // namespace tarnwick
