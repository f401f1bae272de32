#pragma once
#include "core/foundation/Singleton.h"
#include "flow/LevelDescription.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

/// Runs playtests of levels, and knows the levels that other players have published. Those lists stay empty without a
/// workshop.
class WorkshopLevelManager : public Singleton<WorkshopLevelManager>
{
public:
    static constexpr const char* PlaytestLevelID = "workshop-playtest";

    /// Upgrades that cannot be bought during a playtest.
    std::vector<UpgradeTypeAndLevel> PlaytestDisabledUpgrades;
    /// Address of the website with the pages of published items. There is none yet.
    std::string WorkshopSiteAddress;

    static void Describe(TypeOf<WorkshopLevelManager>& type);

    // Playtests. A playtest starts after the scene has reloaded; LevelEditorManager switches between it and the editor.
    /// Takes the folder of an exported level, the index of a difficulty, and the path of the original level.
    static void SetAfterSceneLoadPlaytestPath(const std::string& path, int index,
                                              const std::string& originalLevelSourcePath);
    bool HasAfterSceneLoadPlaytest() const;
    void StartAfterSceneLoadPlaytest();
    void ClearPlaytestData();
    bool IsPlaytestActive() const { return _isPlaytestActive; }
    /// -1 before the first playtest.
    int GetPlaytestDifficultyIndex() const;
    /// Holds a single level, once the playtest has started.
    const LevelList& GetLevelsForPlaytest() const { return _levelsForPlaytest; }
    std::string LoadLevelJSONForLevelPlaytest() const;
    /// Where the author wants playtests to start. May be null.
    Object* GetPlaytestOverrideSpawnPoint() const;
    bool PlaytestDisablesUpgrade(const UpgradeDescription& upgradeDescription) const;
    /// Marks the difficulty as beaten in the original level, if that still exists.
    void MarkPlaytestComplete() const;

    // Levels by other players.
    void WatchAndLoadWorkshopLevels();
    /// Loads those of the subscribed levels that have been downloaded.
    void LoadWorkshopLevels(const std::vector<std::shared_ptr<SteamWorkshopItem>>& subscribed);
    const LevelList& GetAllWorkShopEndlessLevels() const { return _endlessWorkshopLevels; }
    const LevelList& GetAllWorkShopBattleRoyaleLevels() const { return _battleRoyaleLevels; }
    LevelList GetAllWorkShopEndlessLevelsIncludingUnsubscribed() const;
    void RemoveEndlessWorkshopLevelDueToVersionIncompatible(const LevelDescription& levelDescription);
    void RemoveWorkshopLevelDueToNoEnemies(const LevelDescription& levelDescription);
    /// `None` unless the tag names a tier. Letter case does not matter.
    static DifficultyTier TryParseDifficultyFromTag(const std::string& tag);
    static bool IsDifficultyTier(const std::string& tag, DifficultyTier tier)
    {
        return TryParseDifficultyFromTag(tag) == tier;
    }
    static bool ContainsDifficultyTier(const std::vector<std::string>& tags, DifficultyTier difficultyTier);
    /// The item of the current level. May be null.
    std::shared_ptr<SteamWorkshopItem> GetCurrentLevelWorkshopItem() const;
    /// The author's description. Empty if there is none.
    std::string GetCurrentWorkshopLevelDescription() const;
    void SkipCurrentWorkshopLevel();

    void OnStarted() override { WatchAndLoadWorkshopLevels(); }
    void OnFrame() override;

private:
    void startPlaytest(const std::string& folder);

    LevelList _levelsForPlaytest;
    bool _isPlaytestActive = false;
    LevelList _endlessWorkshopLevels, _unsubscribedEndlessWorkshopLevels, _battleRoyaleLevels;
};

} // namespace tarnwick
