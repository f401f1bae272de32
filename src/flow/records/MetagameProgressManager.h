#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyLevel.h"
#include "flow/records/EscapedHumanData.h"
#include "flow/records/MetagameProgress.h"
#include "net/schema/GameMode.h"
#include <optional>

namespace tarnwick
{

/// Stores the player's progress in the story, and what the story remembers between runs: which humans escaped, where
/// the player last died, and the lowest difficulty used in the current chapter. Every change is saved immediately.
class MetagameProgressManager : public Singleton<MetagameProgressManager>
{
public:
    /// The names and their order are those of the file.
    class MetagameData
    {
    public:
        MetagameProgress CurrentProgress = MetagameProgress::P0_None;
        MetagameProgress HighestProgressReached = MetagameProgress::P0_None;
        /// Old versions only saved this about them.
        int NumHumansEscaped = 0;
        bool HasBeatenFirstLevelOnce = false;
        std::string LastLevelDiedOn;
        GameMode LastGameModeDiedOn = GameMode::None;
        EscapedHumanData FirstEscapedHumansData, SecondEscapedHumansData;
        DifficultyLevel MinDifficultyLevelForChapter = DifficultyLevel::Normal;
        std::optional<std::string> DifficultyLastMeasuredForLevelID;

        static void Describe(TypeOf<MetagameData>& type);
    };

    /// The number of mind transfers available in a run that starts with chapter 4.
    int StartTransfersInChapter4 = 0;

    static void Describe(TypeOf<MetagameProgressManager>& type);
    void Initialize();

    MetagameProgress GetProgress() const { return _data.CurrentProgress; }
    bool CurrentProgressHasReached(MetagameProgress progress) const { return _data.CurrentProgress >= progress; }
    bool CurrentProgressEquals(MetagameProgress progress) const { return _data.CurrentProgress == progress; }
    /// True if the player has ever reached it, even if they are now replaying an earlier chapter.
    bool HighestProgressReached(MetagameProgress progress) const { return _data.HighestProgressReached >= progress; }
    /// Dispatches "CurrentMetagameProgressChanged".
    void SetProgress(MetagameProgress progress);
    /// Also dispatches "MetagameDataReset".
    void ResetProgress();
    // For replaying a chapter.
    void ResetToChapter1() { resetTo(MetagameProgress::P0_None); }
    void ResetToChapter2() { resetTo(MetagameProgress::P2_FirstHumanEscaped); }
    void ResetToChapter3() { resetTo(MetagameProgress::P5_DestroyedAlphaCentauri); }
    void ResetToChapter4() { resetTo(MetagameProgress::P7_CompletedTowerAssault); }
    void ResetToChapter5() { resetTo(MetagameProgress::P10_ConqueredBattlecruiser); }
    /// Resets to the chapter that the player is in.
    void ResetToStartOfChapter();
    bool HasBeatChapter1() const { return HighestProgressReached(MetagameProgress::P2_FirstHumanEscaped); }
    bool HasBeatChapter2() const { return HighestProgressReached(MetagameProgress::P5_DestroyedAlphaCentauri); }
    bool HasBeatChapter3() const { return HighestProgressReached(MetagameProgress::P7_CompletedTowerAssault); }
    bool HasBeatChapter4() const { return HighestProgressReached(MetagameProgress::P10_ConqueredBattlecruiser); }
    bool HasBeatChapter5() const { return HighestProgressReached(MetagameProgress::P12_DefeatedStoryMode); }

    bool HasBeatenFirstLevelOnce() const { return _data.HasBeatenFirstLevelOnce; }
    void SetLastLevelAndGameModeDiedOn(const std::string& levelID, GameMode gameMode);
    std::string GetLastLevelDiedOn() const { return _data.LastLevelDiedOn; }
    GameMode GetLastGameModeDiedOn() const { return _data.LastGameModeDiedOn; }

    // The escaped humans. The Save functions copy the current run to them, and the Copy functions copy them back.
    void SaveFirstEscapedHumanData() { saveEscaped(_data.FirstEscapedHumansData); }
    void SaveSecondEscapedHumanData() { saveEscaped(_data.SecondEscapedHumansData); }
    const EscapedHumanData& GetFirstEscapedHumanData() const { return _data.FirstEscapedHumansData; }
    const EscapedHumanData& GetSecondEscapedHumanData() const { return _data.SecondEscapedHumansData; }
    const UpgradeLevels& GetUpgradesForFirstEscapedHuman() const { return _data.FirstEscapedHumansData.Upgrades; }
    const UpgradeLevels& GetUpgradesForSecondEscapedHuman() const { return _data.SecondEscapedHumansData.Upgrades; }
    void CopyFirstEscapedHumanDataToCurrentData() { copyToRun(_data.FirstEscapedHumansData); }
    void CopySecondEscapedHumanDataToCurrentData() { copyToRun(_data.SecondEscapedHumansData); }
    void SetCharacterTypeAndTransfersToStartOfChapter4(EnemyType enemyType);

    /// The speech that replaces the level's usual intro; empty for the usual one.
    std::string GetLevelIntroOverrideForCurrentLevel() const;
    /// True if the player has reached this point without ever lowering the difficulty in this chapter.
    bool ShouldGiveAchievementForNewlyReachedProgress(DifficultyLevel targetDifficulty, MetagameProgress trigger,
                                                      const std::string& targetLevelID) const;
    /// Called whenever a story game starts, after the game mode has been set.
    void MigrateMetagameProgressFromOldVersions();

private:
    void saveData();
    void resetTo(MetagameProgress progress);
    void saveEscaped(EscapedHumanData& human);
    void copyToRun(const EscapedHumanData& human);
    void onFirstLevelDefeated();
    void onLevelSpawned();

    MetagameData _data;
};

} // namespace tarnwick
