#include "editor/LevelEditorDifficultyManager.h"
#include "ai/EnemyFactory.h"
#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
std::vector<LevelEditorDifficultyData>& configurations()
{
    return LevelEditorDataManager::Instance()->GetCurrentLevelData()->DifficultyConfigurations;
}
} // namespace

void DifficultyPointLimit::Describe(TypeOf<DifficultyPointLimit>& type)
{
    type.Field("DifficultyTier", &DifficultyPointLimit::DifficultyTier);
    type.Field("MaxPoints", &DifficultyPointLimit::MaxPoints);
}

void LevelEditorDifficultyManager::Describe(TypeOf<LevelEditorDifficultyManager>& type)
{
    type.Field("MaxEnemiesInDifficulty", &LevelEditorDifficultyManager::MaxEnemiesInDifficulty);
    type.Field("DifficultyPointLimits", &LevelEditorDifficultyManager::DifficultyPointLimits);
}

void LevelEditorDifficultyManager::Initialize()
{
    _currentDifficultyIndex = 0;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorLevelOpened, this, &LevelEditorDifficultyManager::onLevelOpened);
    // Update the counts before saving. If they were saved too low, they would rise when the level is opened, and the
    // level would no longer count as beaten.
    events.AddEventListener(GlobalEvents::LevelEditorLevelAboutToSave, this,
                            &LevelEditorDifficultyManager::onLevelAboutToSave);
    for (Event<> event : {GlobalEvents::LevelEditorEnemySpawned, GlobalEvents::LevelEditorRiderChanged,
                          GlobalEvents::LevelEditorEnemyDeleted, GlobalEvents::LevelEditorCheckboxChanged})
        events.AddEventListener(event, this, &LevelEditorDifficultyManager::refreshEnemyPointsNextFrame);
}

void LevelEditorDifficultyManager::onLevelOpened()
{
    _currentDifficultyIndex = 0;
    _deletedSinceSaving.clear();
    refreshEnemyPointsNextFrame();
}

void LevelEditorDifficultyManager::onLevelAboutToSave()
{
    refreshWhatIsDue();
    for (int deleted : std::exchange(_deletedSinceSaving, {}))
        ChallengeEditorDataManager::Instance()->DeleteDifficultyInAllChallenges(
            LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath(), deleted);
}

void LevelEditorDifficultyManager::TrackEnemySpawner(LevelEnemySpawner& spawner)
{
    _enemySpawners.emplace_back(spawner);
}

void LevelEditorDifficultyManager::StopTrackingEnemySpawner(LevelEnemySpawner& spawner)
{
    std::erase(_enemySpawners, Ref(spawner));
}

void LevelEditorDifficultyManager::SetCurrentDifficultyIndex(int value)
{
    _currentDifficultyIndex = value;
    LevelEditorObjectPlacementManager::Instance()->DeselectEnemiesOfWrongDifficultyIndex();
    DispatchEvent(GlobalEvents::LevelEditorCurrentDifficultyIndexChanged);
}

const LevelEditorDifficultyData& LevelEditorDifficultyManager::GetSelectedDifficultyData() const
{
    return configurations().at(static_cast<size_t>(_currentDifficultyIndex));
}

int LevelEditorDifficultyManager::GetCurrentEnemyCount() const { return GetSelectedDifficultyData().GetTotalCount(); }

bool LevelEditorDifficultyManager::IsAtEnemyLimit(int uncounted) const
{
    return GetCurrentEnemyCount() + uncounted >= MaxEnemiesInDifficulty &&
           !LevelEditorDataManager::Instance()->IsCurrentLevelHidingTheArena();
}

int LevelEditorDifficultyManager::GetEnemyCost(EnemyType enemyType) const
{
    if (enemyType == EnemyType::Bowman2_Stationary)
        enemyType = EnemyType::Bowman2;
    else if (enemyType == EnemyType::Bowman4_Stationary)
        enemyType = EnemyType::Bowman4;
    const Character* kind = EnemyFactory::Instance()->GetEnemyTemplate(enemyType);
    return kind ? std::max(kind->SpawnCost, 0) : 0; // negative: cannot be bought
}

int LevelEditorDifficultyManager::GetCostOfAllEnemies(const std::vector<EnemyCount>& enemyCounts) const
{
    int64_t total = 0; // 64 bits, because the counts come from a file
    for (const EnemyCount& enemies : enemyCounts)
        total += GetEnemyCost(enemies.EnemyType) * (static_cast<int64_t>(enemies.Count) + enemies.CountWithArmor);
    return static_cast<int>(std::clamp<int64_t>(total, INT32_MIN, INT32_MAX));
}

void LevelEditorDifficultyManager::refreshWhatIsDue()
{
    if (std::exchange(_refreshPointsNextFrame, false))
        refreshEnemyPoints();
}

void LevelEditorDifficultyManager::refreshEnemyPoints()
{
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    for (int group = 0; group < std::ssize(configurations()); ++group)
    {
        LevelEditorDifficultyData& difficulty = configurations()[static_cast<size_t>(group)];
        const int before = GetCostOfAllEnemies(difficulty.EnemiesInLevel);
        difficulty.EnemiesInLevel.clear();
        for (const LevelEnemySpawner* spawner : _enemySpawners)
        {
            // Skip the spawners of the previous level, which are still being destroyed.
            if (spawner->IsDoomed() || !spawner->IsPartOfDifficultyGroup(group))
                continue;
            difficulty.AddEnemyToCount(spawner->EnemyTemplate->Find<Character>()->CharacterType, spawner->ApplyArmor);
            if (spawner->RiderType != 0)
                difficulty.AddEnemyToCount(static_cast<EnemyType>(spawner->RiderType), spawner->ApplyArmor);
        }
        const int now = GetCostOfAllEnemies(difficulty.EnemiesInLevel);
        difficulty.DifficultyTier = getDifficultyTierForPoints(now);
        if (now > before)
        {
            ++difficulty.SavedVersionNumber;
            levels.BumpVersionInAllChallengesReferencingCurrentLevel();
        }
    }
    DispatchEvent(GlobalEvents::LevelEditorDifficultyConfigurationsChanged);
}

DifficultyTier LevelEditorDifficultyManager::getDifficultyTierForPoints(int pointSum) const
{
    for (const DifficultyPointLimit& limit : DifficultyPointLimits)
        if (pointSum <= limit.MaxPoints)
            return limit.DifficultyTier;
    return DifficultyPointLimits.back().DifficultyTier;
}

void LevelEditorDifficultyManager::AddNewDifficultyConfiguration()
{
    if (configurations().size() >= LevelEditorLevelData::MostDifficulties)
        return;
    configurations().push_back({.DifficultyTier = DifficultyTier::Bronze});
    SetCurrentDifficultyIndex(static_cast<int>(configurations().size()) - 1);
    DispatchEvent(GlobalEvents::LevelEditorDifficultyConfigurationsChanged);
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
}

int LevelEditorDifficultyManager::CountEnemiesOfCurrentDifficultyAlone() const
{
    return static_cast<int>(std::ranges::count_if(
        _enemySpawners, [&](const LevelEnemySpawner* spawner)
        { return spawner->DifficultyGroupIndex == _currentDifficultyIndex && !spawner->SharedAcrossDifficulties; }));
}

void LevelEditorDifficultyManager::DeleteCurrentDifficultyConfiguration()
{
    const int deleted = _currentDifficultyIndex;
    configurations().erase(configurations().begin() + deleted);
    _deletedSinceSaving.push_back(deleted);
    const int last = std::max(static_cast<int>(configurations().size()) - 1, 0);
    std::vector<Ref<LevelEnemySpawner>> enemies;
    for (LevelEnemySpawner* spawner : std::vector(_enemySpawners))
        if (spawner->DifficultyGroupIndex == deleted && !spawner->SharedAcrossDifficulties)
            enemies.emplace_back(*spawner);
        // Shared spawners also need a valid index, in case they are no longer shared later.
        else if (spawner->DifficultyGroupIndex > deleted || spawner->DifficultyGroupIndex > last)
            spawner->SetDifficultyGroupIndex(spawner->DifficultyGroupIndex - 1);
    for (LevelSection* section : LevelSectionManager::Instance()->GetSections())
        section->OnDifficultyDeleted(deleted);
    LevelEditorDataManager::Instance()->DeleteDifficultyOfUnknownObjects(deleted);
    if (configurations().empty())
        AddNewDifficultyConfiguration();
    else
    {
        SetCurrentDifficultyIndex(std::min(deleted, last));
        DispatchEvent(GlobalEvents::LevelEditorDifficultyConfigurationsChanged);
        DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    }
    for (const Ref<LevelEnemySpawner>& enemy : enemies)
        enemy->Self().DestroyNow();
    DispatchEvent(GlobalEvents::LevelEditorObjectDeleted);
}

} // namespace tarnwick
