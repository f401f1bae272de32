#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyTier.h"

namespace tarnwick
{

class LevelEnemySpawner;
struct EnemyCount;
struct LevelEditorDifficultyData;

/// The maximum cost of a level in a tier.
struct DifficultyPointLimit
{
    tarnwick::DifficultyTier DifficultyTier = DifficultyTier::Bronze;
    int MaxPoints = 0;

    static void Describe(TypeOf<DifficultyPointLimit>& type);
};

/// Knows which of a level's difficulties, each of which is a set of enemies, is being edited. It counts the enemies and
/// the cost of each difficulty, and derives the tier from the cost.
class LevelEditorDifficultyManager : public Singleton<LevelEditorDifficultyManager>
{
public:
    int MaxEnemiesInDifficulty = 0;
    /// Sorted from the easiest tier up. Anything above the last limit also belongs to the last tier.
    std::vector<DifficultyPointLimit> DifficultyPointLimits;

    static void Describe(TypeOf<LevelEditorDifficultyManager>& type);

    /// Call this before the editor opens a level.
    void Initialize();
    void OnLateFrame() override { refreshWhatIsDue(); }

    void TrackEnemySpawner(LevelEnemySpawner& spawner);
    void StopTrackingEnemySpawner(LevelEnemySpawner& spawner);

    int GetCurrentDifficultyIndex() const { return _currentDifficultyIndex; }
    void SetCurrentDifficultyIndex(int value);
    const LevelEditorDifficultyData& GetSelectedDifficultyData() const;
    int GetCurrentEnemyCount() const;
    /// Always false for levels without the arena, which have no limit. Enemies that were placed in this frame have not
    /// been counted yet.
    bool IsAtEnemyLimit(int uncounted = 0) const;
    int GetEnemyCost(EnemyType enemyType) const;
    /// An enemy with armour counts twice.
    int GetCostOfAllEnemies(const std::vector<EnemyCount>& enemyCounts) const;
    /// The new configuration becomes the current one.
    void AddNewDifficultyConfiguration();
    /// Number of enemies that would be deleted together with the current configuration.
    int CountEnemiesOfCurrentDifficultyAlone() const;
    /// Also deletes the configuration's enemies, except for shared ones. If it was the last configuration, an empty one
    /// replaces it.
    void DeleteCurrentDifficultyConfiguration();

private:
    void onLevelOpened();
    void onLevelAboutToSave();
    void refreshEnemyPointsNextFrame() { _refreshPointsNextFrame = true; }
    void refreshWhatIsDue();
    void refreshEnemyPoints();
    DifficultyTier getDifficultyTierForPoints(int pointSum) const;

    int _currentDifficultyIndex = 0;
    /// The indices of deleted difficulties, in this order. Challenges follow when the level is saved, because the
    /// author may still discard the changes.
    std::vector<int> _deletedSinceSaving;
    bool _refreshPointsNextFrame = false;
    std::vector<Ref<LevelEnemySpawner>> _enemySpawners;
};

} // namespace tarnwick
