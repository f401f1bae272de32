#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyTier.h"

namespace tarnwick
{

class LevelEnemySpawner;
struct EnemyCount;
struct LevelEditorDifficultyData;

/// The most that a level of a tier may cost.
struct DifficultyPointLimit
{
    tarnwick::DifficultyTier DifficultyTier = DifficultyTier::Bronze;
    int MaxPoints = 0;

    static void Describe(TypeOf<DifficultyPointLimit>& type);
};

/// Knows which of a level's sets of enemies is being edited. Counts what each holds and costs, and names its tier by
/// that.
class LevelEditorDifficultyManager : public Singleton<LevelEditorDifficultyManager>
{
public:
    int MaxEnemiesInDifficulty = 0;
    /// From the easiest on; whatever costs more than the last one allows is of its tier, too.
    std::vector<DifficultyPointLimit> DifficultyPointLimits;

    static void Describe(TypeOf<LevelEditorDifficultyManager>& type);

    /// Before the editor opens a level.
    void Initialize();
    void OnLateFrame() override { refreshWhatIsDue(); }

    void TrackEnemySpawner(LevelEnemySpawner& spawner);
    void StopTrackingEnemySpawner(LevelEnemySpawner& spawner);

    int GetCurrentDifficultyIndex() const { return _currentDifficultyIndex; }
    void SetCurrentDifficultyIndex(int value);
    const LevelEditorDifficultyData& GetSelectedDifficultyData() const;
    int GetCurrentEnemyCount() const;
    /// Levels without the arena have no limit.
    bool IsAtEnemyLimit() const;
    int GetEnemyCost(EnemyType enemyType) const;
    /// Who wears armour counts twice.
    int GetCostOfAllEnemies(const std::vector<EnemyCount>& enemyCounts) const;
    /// And edits it.
    void AddNewDifficultyConfiguration();
    /// Those that go with it.
    int CountEnemiesOfCurrentDifficultyAlone() const;
    /// Its enemies go with it, but for those that others have, too. There is always one left.
    void DeleteCurrentDifficultyConfiguration();

private:
    void onLevelOpened();
    void refreshEnemyPointsNextFrame() { _refreshPointsNextFrame = true; }
    void refreshWhatIsDue();
    void refreshEnemyPoints();
    DifficultyTier getDifficultyTierForPoints(int pointSum) const;

    int _currentDifficultyIndex = 0;
    bool _refreshPointsNextFrame = false;
    std::vector<Ref<LevelEnemySpawner>> _enemySpawners;
};

} // namespace tarnwick
