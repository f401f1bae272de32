#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "flow/LevelDescription.h"
#include <vector>

namespace tarnwick
{

class UpgradeDescription;

/// Knows the levels that players have made, and those that are being tried out.
class WorkshopLevelManager : public Singleton<WorkshopLevelManager>
{
public:
    virtual const LevelList& GetLevelsForPlaytest() const
    {
        NotYet();
        return _playtestLevels;
    }
    bool IsPlaytestActive() const
    {
        NotYet();
        return false;
    }
    int GetPlaytestDifficultyIndex() const
    {
        NotYet();
        return 0;
    }
    /// May be none.
    Object* GetPlaytestOverrideSpawnPoint() const
    {
        NotYet();
        return nullptr;
    }
    void MarkPlaytestComplete() { NotYet(); }
    /// One was asked for before the scene was loaded anew.
    bool HasAfterSceneLoadPlaytest() const
    {
        NotYet();
        return false;
    }
    void StartAfterSceneLoadPlaytest() { NotYet(); }

    const LevelList& GetAllWorkShopEndlessLevels() const
    {
        NotYet();
        return _endlessLevels;
    }
    LevelList GetAllWorkShopEndlessLevelsIncludingUnsubscribed() const
    {
        NotYet();
        return {};
    }
    void RemoveEndlessWorkshopLevelDueToVersionIncompatible(const LevelDescription&) { NotYet(); }
    void RemoveWorkshopLevelDueToNoEnemies(const LevelDescription&) { NotYet(); }
    bool PlaytestDisablesUpgrade(const UpgradeDescription&) const
    {
        NotYet();
        return false;
    }
    void ClearPlaytestData() { NotYet(); }
    void SkipCurrentWorkshopLevel() { NotYet(); }

private:
    LevelList _playtestLevels, _endlessLevels;
};

} // namespace tarnwick
