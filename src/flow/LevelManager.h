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

/// Knows all levels, chooses the next one of a run, spawns it and removes it. The members do the work; see flow/levels.
class LevelManager : public Singleton<LevelManager>
{
public:
    /// Paths of the level lists for the story, the endless mode, all challenges, duels and Last Bot Standing.
    std::string PathUnderAssets, EndlessPathUnderAssets, ChallengePathUnderAssets, Multiplayer1v1PathUnderAssets,
        BattleRoyalePathUnderAssets;

    LevelManager();
    ~LevelManager() override;
    static void Describe(TypeOf<LevelManager>& type);
    /// Reads the lists. Throws if one is invalid.
    void Initialize();

    // The levels of the current mode. Functions return null if there is no such level.
    const LevelDescription* GetLevelWithID(const std::string& levelID) const;
    bool HasLevelWithID(const std::string& levelID) const { return GetLevelWithID(levelID); }
    /// The run's current level. After a victory, this is already the next one.
    std::string GetCurrentLevelID() const;
    const LevelDescription* GetCurrentLevelDescription() const;
    /// The level that was spawned last and is still loaded. Empty before the first one.
    const std::string& GetLastSpawnedLevelID() const;
    const LevelDescription* GetLastSpawnedLevelDescription() const;
    bool LastSpawnedLevelHasTag(LevelTags tag) const;
    bool IsCurrentLevelPlayfabHosted() const;
    void AddLevelToBattleRoyaleLevels(std::shared_ptr<LevelDescription> levelDescription);
    bool HasBattleRoyaleLevelWithID(const std::string& levelID) const;
    std::shared_ptr<Sprite> GetPreviewSpriteForCurrentLevel() const;

    // Progress of the run.
    int GetNumberOfLevelsWon() const;
    bool HasPassedFirstLevel() const { return GetNumberOfLevelsWon() > 0; }
    void MarkCurrentLevelAsWon();
    int CountOfLevelsInSet() const;
    bool HasBeatenAllLevelsInSet() const { return GetNumberOfLevelsWon() >= CountOfLevelsInSet(); }
    bool IsOnLastLevelsInSet() const;
    bool ShouldCelebrateArenaVictoryForCurrentLevel() const;
    bool ShouldReturnToElevatorAfterVictory() const;

    // Choosing levels. The tag None means no filter.
    void ResetCurrentLevelToStart();
    /// True if the story is already in a later chapter than the run, because the player left during the last scene of a
    /// chapter.
    bool IsRunBehindStory() const;
    /// True if the run has no place in the story, for example because its save could not be read.
    bool IsRunOutsideStory() const;
    /// Chooses the run's next level and makes it the current one. If there is none, the current level stays.
    void PickNextLevel(LevelTags onlyIncludeLevelsWithTags = LevelTags::None,
                       LevelTags excludeLevelsWithTags = LevelTags::None);
    /// Returns an empty text if there is no such level.
    std::string GetRandomLevelID(LevelTags onlyIncludeLevelsWithTags, LevelTags excludeLevelsWithTags);

    // Spawning levels.
    /// These two throw if the file cannot be read. The second one returns null if the text is not a level.
    static std::string LoadLevelJSONFromPath(const std::string& levelJSONPath);
    static std::shared_ptr<LevelEditorLevelData> LoadLevelEditorLevelData(const std::string& levelJSONPath);
    /// Builds the run's current level, or the given one, immediately or over several frames. Then it dispatches
    /// "LevelSpawned" and calls back, unless neither this level nor a replacement could be built.
    Routine SpawnCurrentLevel(bool isAsync, std::string overrideLevelID = {}, Callback<> completeCallback = {});
    void SpawnCurrentLevelNow();
    bool IsSpawningCurrentLevel() const;
    /// True if the last spawn did not produce a level.
    bool HasSpawnFailed() const;
    /// The root object of the level; can be null.
    Object* GetCurrentLevelTransform() const;
    bool HasAnyLevelLoaded() const { return GetCurrentLevelTransform(); }
    bool IsChildOfPrimaryLevelRoot(const Object& potentialTransform) const;
    /// True if its document is not built in.
    bool IsWorkshopLevel() const;
    /// Which difficulty of the document is being played; -1 if it has none.
    int GetWorkshopDifficultyIndex() const;
    bool IsCurrentLevelHidingTheArena() const;
    const std::string& GetCurrentLevelTitle() const;
    const std::string& GetCurrentLevelAuthorName() const;
    const std::string& GetCurrentLevelIntroDialogueTag() const;

    // Removing levels.
    /// Dispatches "LevelCleanupStarted", then destroys everything below LevelSpecificWorldRoot at the end of the frame.
    void CleanUpLevelThisFrame();
    /// Destroys the old levels that stayed while others were swapped in, then dispatches "LevelUnloaded".
    void CleanUpLevelRootsWaitingForDestruction();
    bool HasLevelRootsWaitingForDestruction() const { return !_levelRootsWaitingForDestruction.empty(); }

    // Switching to another level without the lift. The first two functions do nothing if it is already the run's
    // current level.
    void SwapInLevel(const std::string& levelID, const std::string& additionalLevelIDToLoad,
                     Callback<> levelLoadedCallback);
    void SwapInLevelWithoutCleaningUpOldOne(const std::string& levelID, Callback<> completeCallback);
    void SwapInLevelAsNotCurrentLevelWithoutCleaningUpOldOne(const std::string& levelID, Callback<> completeCallback);
    bool IsCurrentlySwappingInLevel() const { return _currentlySwappingInLevel; }
    /// Spawns a built-in document next to the level, for example a waiting room.
    void SpawnLevelWithIDNextToMainLevel(const std::string& levelID);
    Object* GetAdditionalLevelWorldRoot() const { return _currentAdditionalLevelTransform; }
    void MoveAdditionalLevelWorldRoot(const Vector3& moveDelta);

    // Objects that enemies react to. If several are equally close, the first one is returned; null if there is none.
    void TrackJumpPad(JumpPad& jumpPad);
    void UnTrackJumpPad(JumpPad& jumpPad);
    void TrackLevelHazard(LevelHazard& levelHazard);
    void UnTrackLevelHazard(LevelHazard& levelHazard);
    void TrackAutomatedLaserBlastSource(AutomatedLaserBlastSource& source);
    void UnTrackAutomatedLaserBlastSource(AutomatedLaserBlastSource& source);
    Object* GetClosestJumppadTransformsBelowY(const Vector3& position, float belowWorldY) const;
    LevelHazard* GetClosestLevelHazard(const Vector3& position) const;
    AutomatedLaserBlastSource* GetClosestAutomatedLaserSource(const Vector3& position) const;

    // Objects in the current level; null if there is none.
    OutsideArenaSpawnPoint* GetOutsideArenaSpawnPointForInitialSpawn(bool isFirstEscapedHuman) const;
    StoryCheckpoint* GetActiveStoryCheckPointInLevel(bool targetStoryAlly) const;
    /// `environmentMeleeAreaID` is its index in the level.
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
