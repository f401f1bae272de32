#pragma once
#include "core/foundation/Singleton.h"
#include "flow/LevelDescription.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

/// Plays a level that its author tries out, and knows the levels that other players have published. Their lists stay
/// empty without a workshop.
class WorkshopLevelManager : public Singleton<WorkshopLevelManager>
{
public:
    static constexpr const char* PlaytestLevelID = "workshop-playtest";

    /// Not to be bought while a level is tried out.
    std::vector<UpgradeTypeAndLevel> PlaytestDisabledUpgrades;
    /// Where the pages of published items are; none so far.
    std::string WorkshopSiteAddress;

    static void Describe(TypeOf<WorkshopLevelManager>& type);

    // A playtest. It begins with the scene's being loaded anew; LevelEditorManager leads there and back.
    /// Of an exported level: its folder, which of its difficulties, and the level that it was made from.
    static void SetAfterSceneLoadPlaytestPath(const std::string& path, int index,
                                              const std::string& originalLevelSourcePath);
    bool HasAfterSceneLoadPlaytest() const;
    void StartAfterSceneLoadPlaytest();
    void ClearPlaytestData();
    bool IsPlaytestActive() const { return _isPlaytestActive; }
    /// -1 before the first.
    int GetPlaytestDifficultyIndex() const;
    /// The only one, once it has begun.
    const LevelList& GetLevelsForPlaytest() const { return _levelsForPlaytest; }
    std::string LoadLevelJSONForLevelPlaytest() const;
    /// Where its author wants to begin; or none.
    Object* GetPlaytestOverrideSpawnPoint() const;
    bool PlaytestDisablesUpgrade(const UpgradeDescription& upgradeDescription) const;
    /// The difficulty counts as beaten in the level that it was made from, if that is still there.
    void MarkPlaytestComplete() const;

    // Levels of others.
    void WatchAndLoadWorkshopLevels();
    /// Of those to which the player has subscribed, what has been downloaded.
    void LoadWorkshopLevels(const std::vector<std::shared_ptr<SteamWorkshopItem>>& subscribed);
    const LevelList& GetAllWorkShopEndlessLevels() const { return _endlessWorkshopLevels; }
    const LevelList& GetAllWorkShopBattleRoyaleLevels() const { return _battleRoyaleLevels; }
    LevelList GetAllWorkShopEndlessLevelsIncludingUnsubscribed() const;
    void RemoveEndlessWorkshopLevelDueToVersionIncompatible(const LevelDescription& levelDescription);
    void RemoveWorkshopLevelDueToNoEnemies(const LevelDescription& levelDescription);
    /// None unless the tag names a tier, in whatever letters.
    static DifficultyTier TryParseDifficultyFromTag(const std::string& tag);
    static bool IsDifficultyTier(const std::string& tag, DifficultyTier tier)
    {
        return TryParseDifficultyFromTag(tag) == tier;
    }
    static bool ContainsDifficultyTier(const std::vector<std::string>& tags, DifficultyTier difficultyTier);
    /// Of the present level; or none.
    std::shared_ptr<SteamWorkshopItem> GetCurrentLevelWorkshopItem() const;
    /// In its author's words; empty for none.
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
